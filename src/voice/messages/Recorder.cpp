#include "voice/messages/Recorder.h"

#include <algorithm>
#include <array>

#include "base/log.h"
#include "voice/messages/amrCodec.h"

namespace engine {

static constexpr int chunkSamples = 640;
/// What the device keeps for a thread that a busy machine leaves waiting.
static constexpr int deviceSamples = 4 * speechRate;
static constexpr std::chrono::milliseconds pollInterval(10);

std::unique_ptr<Recorder> Recorder::start(float gain, Sink sink) {
    ALCdevice* device = alcCaptureOpenDevice(nullptr, speechRate, AL_FORMAT_MONO16, deviceSamples);
    if (!device) {
        log("Audio Queue New Input error %d", alcGetError(nullptr));
        return nullptr;
    }
    alcCaptureStart(device);
    if (alcGetError(device) != ALC_NO_ERROR) {
        log("Audio Queue Start error");
        alcCaptureCloseDevice(device);
        return nullptr;
    }
    return std::unique_ptr<Recorder>(new Recorder(device, gain, std::move(sink)));
}

Recorder::Recorder(ALCdevice* device, float gain, Sink sink)
    : _device(device),
      _gain(std::clamp(gain, 0.0f, 2.0f)),
      _sink(std::move(sink)),
      _thread([this](const std::stop_token& stop) { run(stop); }) {}

Recorder::~Recorder() {
    _thread.request_stop();
    _thread.join();
    alcCaptureStop(_device);
    alcCaptureCloseDevice(_device);
}

void Recorder::run(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
        std::this_thread::sleep_for(pollInterval);
        deliverWholeChunks();
    }
}

void Recorder::deliverWholeChunks() {
    ALCint waiting = 0;
    alcGetIntegerv(_device, ALC_CAPTURE_SAMPLES, 1, &waiting);
    for (; waiting >= chunkSamples; waiting -= chunkSamples) {
        std::array<short, chunkSamples> chunk{};
        alcCaptureSamples(_device, chunk.data(), chunkSamples);
        for (short& sample : chunk) sample = static_cast<short>(std::clamp(sample * _gain, -32768.0f, 32767.0f));
        _sink(chunk);
    }
}

}  // namespace engine
