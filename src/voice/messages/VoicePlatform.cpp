#include "voice/messages/VoicePlatform.h"

#include <algorithm>
#include <utility>

#include "base/Scheduler.h"
#include "base/log.h"
#include "voice/messages/voiceFiles.h"

namespace engine {

/// The code of a file that can't be decoded is added to it.
static constexpr int playFailure = -9999;
static constexpr int noRealTimeBackEnd = -10002;

/// The player's choice outlives the engine.
static float storedVolume = 1;

VoicePlatform::~VoicePlatform() {
    ClearMacAudioFun();
}

void VoicePlatform::InitMacAudioFun(Listener listener) {
    log("InitMacAudioFun.........");
    _listener = std::move(listener);
    _unsaved = std::make_shared<std::deque<Message>>();
    listenTo(_devices);
}

void VoicePlatform::ClearMacAudioFun() {
    if (!_unsaved) return;
    log("ClearMacAudioFun.........");
    backEnd().endRecord();
    _listener = {};
    if (!_playPath.empty()) platform_endPlay();
    if (_isRealTime) ClearRtFun();
    for (const Message& message : *_unsaved) save(message);
    _unsaved.reset();
}

void VoicePlatform::InitRtFun() {
    log("InitRtFun.........%d", isDefaultVoiceEngineFunctionInterface());
    _isRealTime = !isDefaultVoiceEngineFunctionInterface();
    listenTo(backEnd());
}

void VoicePlatform::ClearRtFun() {
    log("ClearRtFun.........%d", isDefaultVoiceEngineFunctionInterface());
    _isRealTime = false;
    getVoiceEngineFunctionInterface().setRecordDataCallback(nullptr);
    getVoiceEngineFunctionInterface().setPlayEndCallback(nullptr);
}

VoiceEngineFunctionInterface& VoicePlatform::backEnd() {
    return _isRealTime ? getVoiceEngineFunctionInterface() : _devices;
}

void VoicePlatform::listenTo(VoiceEngineFunctionInterface& source) {
    source.setRecordDataCallback([this](short* samples, int bytes) {
        if (samples && bytes > 0) collect({reinterpret_cast<const char*>(samples), static_cast<size_t>(bytes)});
    });
    source.setPlayEndCallback([this](const char* wavPath) {
        log("_OnPlayCallback=%s", wavPath);
        _playPath.clear();
        if (_listener.onPlayEnd) _listener.onPlayEnd();
    });
}

void VoicePlatform::logOperation(const char* name) {
    log("%s=%d,%d,%p", name, 0, _isRealTime, _isRealTime ? static_cast<void*>(&backEnd()) : nullptr);
}

int VoicePlatform::platform_startRecord(const std::string& path) {
    logOperation("platform_startRecord");
    if (!_unsaved) return UNAVAILABLE;
    if (_isRealTime && isDefaultVoiceEngineFunctionInterface()) return noRealTimeBackEnd;
    const int code = backEnd().startRecord();
    if (code == 0) _recordPath = path;
    return code;
}

void VoicePlatform::collect(std::string_view pcm) {
    if (_listener.onRecordData) _listener.onRecordData(pcm);
    const std::lock_guard lock(_pcmMutex);
    _pcm += pcm;
}

int VoicePlatform::platform_endRecord(bool save) {
    logOperation("platform_endRecord");
    if (!_unsaved) return UNAVAILABLE;
    const int code = _isRealTime && isDefaultVoiceEngineFunctionInterface() ? noRealTimeBackEnd : backEnd().endRecord();
    const std::lock_guard lock(_pcmMutex);
    Message message{std::exchange(_recordPath, {}), std::exchange(_pcm, {})};
    if (save && code == 0) saveSoon(std::move(message));
    return code;
}

void VoicePlatform::saveSoon(Message message) {
    _unsaved->push_back(std::move(message));
    Scheduler::getMain()->performFunctionInMainThread([this, unsaved = std::weak_ptr(_unsaved)] {
        if (unsaved.expired()) return;
        const Message oldest = std::move(_unsaved->front());
        _unsaved->pop_front();
        const bool isSaved = save(oldest);
        if (_listener.onRecordSave) _listener.onRecordSave(oldest.path, isSaved);
    });
}

bool VoicePlatform::save(const Message& message) {
    const int code = platform_changePcmDataToEncAmrAndSave(message.pcm, message.path);
    if (code != 0) logError("_StopRecord.platform_changePcmDataToEncAmrAndSave.err=%d", code);
    log("_StopRecord:%d,%s", code, message.path.c_str());
    return code == 0;
}

int VoicePlatform::platform_startPlay(const std::string& path, float ratio) {
    logOperation("platform_startPlay");
    if (!_unsaved) return UNAVAILABLE;
    log("_StartPlay:%s,%f", path.c_str(), ratio);
    if (path.empty()) return playFailure;
    const std::string wavPath = wavPathOf(path);
    if (const int code = decodeVoiceFile(path, wavPath)) return playFailure + code;

    _playPath = path;
    _devices.setPlayVolume(storedVolume);
    const int code = backEnd().startPlay(wavPath.c_str(), std::clamp(ratio, 0.0f, _isRealTime ? 1.0f : 2.0f));
    if (code != 0) _playPath.clear();
    log("_StartPlay rtn=%d", code);
    return code;
}

int VoicePlatform::controlPlayback(const char* name, const char* step,
                                   int (VoiceEngineFunctionInterface::*operation)()) {
    log("%s=%d,%d,%s,%p", name, 0, _isRealTime, _playPath.c_str(),
        _isRealTime ? static_cast<void*>(&backEnd()) : nullptr);
    if (_playPath.empty()) return UNAVAILABLE;
    log("%s:%s", step, _playPath.c_str());
    return (backEnd().*operation)();
}

int VoicePlatform::platform_pausePlay() {
    return controlPlayback("platform_pausePlay", "_PausePlay", &VoiceEngineFunctionInterface::pausePlay);
}

int VoicePlatform::platform_restartPlay() {
    return controlPlayback("platform_restartPlay", "_ResumePlay", &VoiceEngineFunctionInterface::resumePlay);
}

int VoicePlatform::platform_endPlay() {
    const int code = controlPlayback("platform_endPlay", "_StopPlay", &VoiceEngineFunctionInterface::stopPlay);
    _playPath.clear();
    return code;
}

void VoicePlatform::setVolume(float volume) {
    if (!_unsaved) return;
    storedVolume = volume;
    _devices.setPlayVolume(volume);
}

float VoicePlatform::getVolume() const {
    return _unsaved ? storedVolume : 0;
}

}  // namespace engine
