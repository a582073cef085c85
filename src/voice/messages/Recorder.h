#pragma once

#include <functional>
#include <memory>
#include <span>
#include <thread>

#include "audio/al.h"

namespace engine {

/// Listens to the default microphone for as long as it lives: 8000 Hz, 16 bits, mono.
class Recorder {
public:
    /// Gets 80 milliseconds at a time, on the recorder's own thread.
    using Sink = std::function<void(std::span<short> samples)>;

    /// Null, and a line in the log, without a microphone, or when it doesn't open within a moment. The gain counts from
    /// 0 to 2.
    static std::unique_ptr<Recorder> start(float gain, Sink sink);
    ~Recorder();

private:
    using Microphone = std::shared_ptr<ALCdevice>;

    Recorder(Microphone microphone, float gain, Sink sink);
    static Microphone openMicrophone();

    void run(const std::stop_token& stop);
    void deliverWholeChunks();

    const Microphone _microphone;
    const float _gain;
    const Sink _sink;
    std::jthread _thread;
};

}  // namespace engine
