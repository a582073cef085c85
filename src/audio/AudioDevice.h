#pragma once

#include <array>
#include <mutex>

#include "audio/al.h"

namespace engine {

/// The one sound output of the process, opened when first needed. Each user has a context of its own on it, so that
/// none can touch the sources or the volume of another. Any thread may ask.
class AudioDevice {
public:
    enum class User { EFFECTS, MUSIC, BANKS, VOICE };

    /// Null, and a line in the log, on a machine without sound. It stays until the process ends.
    static ALCcontext* context(User user);
    /// False once the device of this context has been pulled out.
    static bool isConnected(ALCcontext* context);

    /// Sends this thread's OpenAL calls to a context for a while. Outside of any scope they reach the effects.
    class Scope {
    public:
        explicit Scope(ALCcontext* context) : _before(alcGetThreadContext()) { alcSetThreadContext(context); }
        ~Scope() { alcSetThreadContext(_before); }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        ALCcontext* _before;
    };

private:
    ~AudioDevice();

    std::mutex _mutex;
    ALCdevice* _device = nullptr;
    std::array<ALCcontext*, 4> _contexts{};
};

}  // namespace engine
