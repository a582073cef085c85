#pragma once

#include <chrono>
#include <memory>
#include <mutex>

#include "audio/al.h"

namespace engine {

/// What a user holds of the device, which closes when nobody holds it any more.
using AudioContext = std::shared_ptr<ALCcontext>;

/// The one sound output of the process, opened when first needed. Each user has a context of its own on it, so that
/// none can touch the sources or the volume of another. Any thread may ask.
///
/// When a device is lost, its contexts still take every call, and nothing is heard. The next one is looked for until it
/// is found; then `audioDeviceOpened` is posted, and each user asks for its new context and makes its sounds anew
/// there.
class AudioDevice {
public:
    enum class User { EFFECTS, MUSIC, BANKS, VOICE };

    /// Null on a machine without sound, and while a device takes long to open; `audioDeviceOpened` tells of it later.
    static AudioContext context(User user);
    /// False once the device of this context has been lost.
    static bool isConnected(const AudioContext& context);
    /// Lets the desktop move what sounds to another output when a headset is unplugged, or when the player wishes, and
    /// keeps OpenAL off the terminal. To be called before any thread starts.
    static void configure();

    /// Sends this thread's OpenAL calls to a context for a while. Outside of any scope they reach the effects.
    class Scope {
    public:
        explicit Scope(const AudioContext& context) : _before(alcGetThreadContext()) {
            alcSetThreadContext(context.get());
        }
        ~Scope() { alcSetThreadContext(_before); }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        ALCcontext* _before;
    };

private:
    class Output;
    using Clock = std::chrono::steady_clock;

    static AudioDevice& instance();
    std::shared_ptr<Output> present();
    std::shared_ptr<Output> look(Clock::time_point since);
    void watch(const std::weak_ptr<Output>& output);

    std::mutex _askMutex;  // Who asks while another waits for the device waits too.
    std::mutex _mutex;     // Guards all below it.
    std::weak_ptr<Output> _output;
    bool _isLooking = false;
    bool _isMissing = false;  // And the log has told so.
};

}  // namespace engine
