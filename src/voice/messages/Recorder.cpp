#include "voice/messages/Recorder.h"

#include <algorithm>
#include <array>

#include "audio/AudioThread.h"
#include "base/log.h"
#include "voice/messages/amrFormat.h"

namespace engine {

static constexpr int chunkSamples = 640;
/// What the device keeps for a thread that a busy machine leaves waiting.
static constexpr int deviceSamples = 4 * speechRate;
static constexpr std::chrono::milliseconds pollInterval(10);

std::unique_ptr<Recorder> Recorder::start(float gain, Sink sink) {
    Microphone microphone = AudioThread::getInstance().ask(openMicrophone);
    if (!microphone) return nullptr;
    return std::unique_ptr<Recorder>(new Recorder(std::move(microphone), gain, std::move(sink)));
}

Recorder::Microphone Recorder::openMicrophone() {
    ALCdevice* device = alcCaptureOpenDevice(nullptr, speechRate, AL_FORMAT_MONO16, deviceSamples);
    if (!device) {
        log("Audio Queue New Input error %d", alcGetError(nullptr));
        return nullptr;
    }
    Microphone microphone(device, [](ALCdevice* unused) {
        AudioThread::getInstance().perform([unused] {
            alcCaptureStop(unused);
            alcCaptureCloseDevice(unused);
        });
    });
    alcCaptureStart(device);
    if (alcGetError(device) == ALC_NO_ERROR) return microphone;
    log("Audio Queue Start error");
    return nullptr;
}

Recorder::Recorder(Microphone microphone, float gain, Sink sink)
    : _microphone(std::move(microphone)),
      _gain(std::clamp(gain, 0.0f, 2.0f)),
      _sink(std::move(sink)),
      _thread([this](const std::stop_token& stop) { run(stop); }) {}

Recorder::~Recorder() {
    _thread.request_stop();
    _thread.join();
}

void Recorder::run(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
        std::this_thread::sleep_for(pollInterval);
        deliverWholeChunks();
    }
}

void Recorder::deliverWholeChunks() {
    ALCint waiting = 0;
    alcGetIntegerv(_microphone.get(), ALC_CAPTURE_SAMPLES, 1, &waiting);
    for (; waiting >= chunkSamples; waiting -= chunkSamples) {
        std::array<short, chunkSamples> chunk{};
        alcCaptureSamples(_microphone.get(), chunk.data(), chunkSamples);
        for (short& sample : chunk) sample = static_cast<short>(std::clamp(sample * _gain, -32768.0f, 32767.0f));
        _sink(chunk);
    }
}

}  // namespace engine
