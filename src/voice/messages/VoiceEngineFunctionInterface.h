#pragma once

#include <functional>
#include <memory>

namespace engine {

/// What records and plays voice messages. This class itself is the default back end, which can do neither.
class VoiceEngineFunctionInterface {
public:
    using RecordDataCallback = std::function<void(short* samples, int bytes)>;
    using PlayEndCallback = std::function<void(const char* wavPath)>;

    static constexpr int UNSUPPORTED = -10001;

    virtual ~VoiceEngineFunctionInterface() = default;

    /// May be called on any thread, until `endRecord` returns.
    virtual void setRecordDataCallback(RecordDataCallback) {}
    /// To be called on the main thread.
    virtual void setPlayEndCallback(PlayEndCallback) {}
    virtual int startRecord() { return UNSUPPORTED; }
    virtual int endRecord() { return UNSUPPORTED; }
    virtual int startPlay(const char* /*wavPath*/, float /*ratio*/) { return UNSUPPORTED; }
    virtual int stopPlay() { return UNSUPPORTED; }
    virtual int pausePlay() { return UNSUPPORTED; }
    virtual int resumePlay() { return UNSUPPORTED; }
};

/// The back end of a real-time voice service, which `VoicePlatform::InitRtFun` puts in place of the machine's own
/// devices. Null means the default.
void setVoiceEngineFunctionInterface(std::unique_ptr<VoiceEngineFunctionInterface> backEnd);
VoiceEngineFunctionInterface& getVoiceEngineFunctionInterface();
bool isDefaultVoiceEngineFunctionInterface();

}  // namespace engine
