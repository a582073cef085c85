#include "voice/messages/SimpleSpeechEngine.h"

#include <chrono>
#include <utility>
#include <vector>

#include "base/RefPtr.h"
#include "base/Scheduler.h"
#include "base/log.h"
#include "base/once.h"
#include "base/utils.h"
#include "network/whenScriptsEnd.h"
#include "voice/messages/voiceFiles.h"

namespace engine {

static bool checksFiles = true;

namespace {

struct Engines {
    RefPtr<SimpleSpeechEngine> instance;
    /// With those that only a script still holds. Each takes itself out.
    std::vector<SimpleSpeechEngine*> living;
};

}  // namespace

static Engines& engines() {
    // Never destroyed: at the exit the interpreter and the sound device may be gone already.
    static auto* all = new Engines;
    return *all;
}

static int64_t now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

SimpleSpeechEngine* SimpleSpeechEngine::getInstance() {
    once([] {
        whenScriptsEnd([] {
            // A copy: a callback that is dropped may run any script.
            for (SimpleSpeechEngine* engine : std::vector(engines().living)) engine->shutDown();
            destroyInstance();
        });
    });
    if (!engines().instance) engines().instance = RefPtr<SimpleSpeechEngine>::adopt(new SimpleSpeechEngine);
    return engines().instance.get();
}

void SimpleSpeechEngine::destroyInstance() {
    engines().instance = nullptr;
}

SimpleSpeechEngine::SimpleSpeechEngine() {
    engines().living.push_back(this);
    _audio.InitMacAudioFun({
        .onRecordData = [this](std::string_view pcm) { _meter.add(pcm); },
        .onRecordSave = [this](const std::string& path, bool isSaved) { onRecordSave(path, isSaved); },
        .onPlayEnd = [this] { onPlayCallback(); },
    });
}

SimpleSpeechEngine::~SimpleSpeechEngine() {
    std::erase(engines().living, this);
    shutDown();
}

void SimpleSpeechEngine::shutDown() {
    clear();
    _audio.ClearMacAudioFun();
    _life.reset();
    _recordCallback = _permissionCallback = _secondPermissionCallback = ScriptCallback();
}

void SimpleSpeechEngine::clear() {
    if (isPlaying()) endPlay();
    if (_status == Status::RECORDING) endRecord(false);
    _status = Status::IDLE;
}

bool SimpleSpeechEngine::startRecord(const std::string& path) {
    log("startRecord 7.03.20.07=%s,status=%d", GetFileNamePart(path).c_str(), static_cast<int>(_status));
    return beginRecording("startRecord", path) == 0;
}

int SimpleSpeechEngine::startRecordEx(const std::string& path) {
    log("startRecordEx=%s", GetFileNamePart(path).c_str());
    return beginRecording("startRecordEx", path);
}

int SimpleSpeechEngine::beginRecording(const std::string& name, const std::string& path) {
    const int interrupted = _status == Status::RECORDING ? 1 : isPlaying() ? 2 : 0;
    if (_status == Status::RECORDING && endRunningRecording(true) != 0) {
        logError("%s platform_endRecord error=%d", name.c_str(), _errorCode);
        return _errorCode;
    }
    if (isPlaying() && endRunningPlayback(name) != 0) return _errorCode;

    _meter.clear();
    const int64_t startTime = now();
    _errorCode = _audio.platform_startRecord(path);
    if (_errorCode != 0) {
        logError("%s platform_startRecord %d error=%d", name.c_str(), interrupted, _errorCode);
        _records.erase(path);
        _status = Status::IDLE;
        return _errorCode;
    }
    _records[path] = {.state = RecordInfo::NOT_YET_SAVED, .startTime = startTime};
    _recordingFile = path;
    _status = Status::RECORDING;
    return 0;
}

bool SimpleSpeechEngine::endRecord(bool save) {
    log("endRecord. 6.6.10.25=%d,volume=%f,status=%d", save, _meter.peak(), static_cast<int>(_status));
    if (isPlaying()) {
        logError("endRecord error=[endRecord is playing]");
        endPlay();
        return false;
    }
    if (_status != Status::RECORDING) {
        logError("endRecord status error[status=%d]\n", static_cast<int>(std::exchange(_status, Status::IDLE)));
        return false;
    }
    const int code = endRunningRecording(save);
    if (code != 0) logError("endRecord %d platform_endRecord error=%d\n", save, code);
    return code == 0;
}

int SimpleSpeechEngine::endRecordEx(bool save) {
    log("endRecordEx=%d,volume=%f,status=%d", save, _meter.peak(), static_cast<int>(_status));
    if (isPlaying()) {
        logError("endRecordEx error=[endRecordEx is playing]");
        endPlay();
        return -2;
    }
    if (_status != Status::RECORDING) {
        logError("endRecord status error=%d\n", static_cast<int>(std::exchange(_status, Status::IDLE)));
        return 0;
    }
    const int code = endRunningRecording(save);
    if (code != 0 && save) logError("endRecordEx platform_endRecord error=%d\n", code);
    return code;
}

int SimpleSpeechEngine::endRunningRecording(bool save) {
    const std::string path = std::exchange(_recordingFile, {});
    _records[path].endTime = now();
    const int code = _audio.platform_endRecord(save);
    if (save) _errorCode = code;
    // No file will come, so nothing may wait for one.
    if (_records[path].state != RecordInfo::SAVED) _records.erase(path);
    _status = code == 0 ? Status::RECORD_ENDED : Status::IDLE;
    return code;
}

bool SimpleSpeechEngine::startPlay(const std::string& path, float ratio) {
    return beginPlayback("startPlay", path, ratio) == 0;
}

int SimpleSpeechEngine::startPlayEx(const std::string& path, float ratio) {
    return beginPlayback("startPlayEx", path, ratio);
}

int SimpleSpeechEngine::beginPlayback(const std::string& name, const std::string& path, float ratio) {
    log("%s=%s", name.c_str(), GetFileNamePart(path).c_str());
    if (const std::optional<VoiceFileFault> fault = findVoiceFileFault(path)) {
        logError("%s error=[%s]", fault->code == -2 ? name.c_str() : "startPlay", fault->reason);
        return fault->code;
    }
    _errorCode = 0;
    if (_status == Status::RECORDING) return -1;
    const char* step = isPlaying() ? " 2" : name == "startPlayEx" ? " 0" : "";
    if (isPlaying() && endRunningPlayback(name) != 0) return _errorCode;

    _playingFile = path;
    _status = Status::PLAYING;
    _errorCode = _audio.platform_startPlay(path, ratio);
    if (_errorCode != 0) {
        logError("%s platform_startPlay%s error=%d", name.c_str(), step, _errorCode);
        forgetPlayingFile();
        _status = Status::IDLE;
    }
    return _errorCode;
}

int SimpleSpeechEngine::stopPlayback(const std::string& name) {
    log("%s=%s", name.c_str(), GetFileNamePart(_playingFile).c_str());
    return isPlaying() ? endRunningPlayback(name) : 0;
}

int SimpleSpeechEngine::endRunningPlayback(const std::string& name) {
    forgetPlayingFile();
    _errorCode = _audio.platform_endPlay();
    if (_errorCode != 0) logError("%s platform_endPlay error=%d", name.c_str(), _errorCode);
    _status = _errorCode == 0 ? Status::PLAY_ENDED : Status::IDLE;
    return _errorCode;
}

void SimpleSpeechEngine::forgetPlayingFile() {
    _lastPlayedFile = std::exchange(_playingFile, {});
}

bool SimpleSpeechEngine::pausePlay() {
    return switchPlayback("pausePlay", &VoicePlatform::platform_pausePlay, Status::PLAY_PAUSED);
}

bool SimpleSpeechEngine::continuePlay() {
    return switchPlayback("continuePlay", &VoicePlatform::platform_restartPlay, Status::PLAYING);
}

bool SimpleSpeechEngine::switchPlayback(const char* name, int (VoicePlatform::*operation)(), Status status) {
    log("%s=%s", name, GetFileNamePart(_playingFile).c_str());
    _errorCode = (_audio.*operation)();
    if (_errorCode != 0) {
        logError("%s error=%d", name, _errorCode);
        return false;
    }
    _status = status;
    return true;
}

void SimpleSpeechEngine::onPlayCallback() {
    if (_playingFile.empty()) {
        log("onPlayCallback last play file=%s", GetFileNamePart(_lastPlayedFile).c_str());
    } else {
        log("onPlayCallback play file=%s", GetFileNamePart(_playingFile).c_str());
        forgetPlayingFile();
    }
    // Also from a pause, which may have come between the last sample and this news.
    if (isPlaying()) _status = Status::PLAY_ENDED;
}

void SimpleSpeechEngine::onRecordSave(const std::string& path, bool isSaved) {
    if (isSaved) _records[path].state = RecordInfo::SAVED;
    tellScripts([this, path, isSaved] {
        const ScriptCallback callback = _recordCallback;
        log("onRecordSave file=%s,%p", GetFileNamePart(path).c_str(),
            callback ? static_cast<void*>(&_recordCallback) : nullptr);
        if (!callback) log("onRecordSave null");
        callback.call("(si)", path.c_str(), isSaved);
    });
}

void SimpleSpeechEngine::onRequestRecordPermission(int result) {
    tellScripts([this, result] {
        const auto tell = [result](const ScriptCallback callback, const char* name) {
            if (callback) log("%s function %d", name, result);
            callback.call("(i)", result == 1);
        };
        if (!_permissionCallback) logError("onRequestRecordPermission error=[callback is null %d]", result);
        tell(_permissionCallback, "onRequestRecordPermission");
        if (!_secondPermissionCallback) log("onRequestRecordPermission2 null %d", result);
        tell(_secondPermissionCallback, "onRequestRecordPermission2");
    });
}

void SimpleSpeechEngine::tellScripts(std::function<void()> task) {
    Scheduler::getMain()->performFunctionInMainThread([life = std::weak_ptr(_life), task = std::move(task)] {
        if (!life.expired()) task();
    });
}

RecordInfo SimpleSpeechEngine::getRecordInfo(const std::string& path) const {
    const auto record = _records.find(path);
    return record == _records.end() ? RecordInfo() : record->second;
}

bool SimpleSpeechEngine::checkRecordFile(const std::string& path, const RecordInfo& info) {
    if (!checksFiles || info.state != RecordInfo::SAVED) return true;
    return platform_getFileLength(path) - static_cast<float>(info.endTime - info.startTime) <= 1000;
}

void SimpleSpeechEngine::setCheckFile(int check) {
    checksFiles = check != 0;
}

}  // namespace engine
