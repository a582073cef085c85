#include "voice/messages/VoicePlatform.h"

#include <cmath>
#include <utility>

#include "audio/StreamPlayer.h"
#include "base/Scheduler.h"
#include "base/log.h"
#include "voice/messages/AmrEncoder.h"
#include "voice/messages/AmrReader.h"
#include "voice/messages/Recorder.h"
#include "voice/messages/voiceFiles.h"

namespace engine {

/// The code of a file that can't be decoded is added to it.
static constexpr int playFailure = -9999;

/// The player's choice outlives the engine.
static float storedVolume = 1;

VoicePlatform::VoicePlatform() = default;

VoicePlatform::~VoicePlatform() {
    ClearMacAudioFun();
}

void VoicePlatform::InitMacAudioFun(Listener listener) {
    log("InitMacAudioFun.........");
    _listener = std::move(listener);
    _isInstalled = true;
}

void VoicePlatform::ClearMacAudioFun() {
    if (!std::exchange(_isInstalled, false)) return;
    log("ClearMacAudioFun.........");
    _recorder.reset();
    _playback.reset();
    _listener = {};
}

// --- Recording ---

int VoicePlatform::platform_startRecord(const std::string& path) {
    log("platform_startRecord=0,0,(nil)");
    if (!_isInstalled) return UNAVAILABLE;
    _recorder.reset();
    _recordPath = path;
    _recording = std::make_unique<AmrEncoder>();
    _recorder = Recorder::start(1, [this](std::span<short> samples) {
        const std::string_view pcm(reinterpret_cast<const char*>(samples.data()), samples.size_bytes());
        _listener.onRecordData(pcm);
        _recording->add(pcm);
    });
    return _recorder ? 0 : NO_MICROPHONE;
}

int VoicePlatform::platform_endRecord(bool save) {
    log("platform_endRecord=0,0,(nil)");
    if (!_isInstalled) return UNAVAILABLE;
    _recorder.reset();  // Its thread has ended with it.
    const std::unique_ptr<AmrEncoder> recording = std::move(_recording);
    if (!save || !recording) return 0;
    const int code = saveRecording(*recording, _recordPath);
    if (code != 0) logError("_StopRecord.platform_changePcmDataToEncAmrAndSave.err=%d", code);
    log("_StopRecord:%d,%s", code, _recordPath.c_str());
    _listener.onRecordSave(_recordPath, code == 0);
    return 0;
}

// --- Playing ---

int VoicePlatform::platform_startPlay(const std::string& path, float ratio) {
    log("platform_startPlay=0,0,(nil)");
    if (!_isInstalled) return UNAVAILABLE;
    log("_StartPlay:%s,%f", path.c_str(), ratio);
    if (path.empty()) return playFailure;
    std::unique_ptr<AmrReader> sound;
    if (const int code = openVoiceFile(path, sound)) return playFailure + code;

    _playback =
        std::make_shared<Playback>(Playback{path, StreamPlayer::open(AudioDevice::User::VOICE, std::move(sound))});
    const auto finish = [this, playback = std::weak_ptr(_playback)] {
        if (!playback.expired()) finishPlayback();
    };
    if (player()) {
        player()->setFinishCallback(finish);
        player()->setVolume(storedVolume);
        if (ratio > 0 && ratio <= 1) player()->seek(std::trunc(ratio * player()->duration()));
        player()->play();
    } else {
        Scheduler::getMain()->performFunctionInMainThread(finish);
    }
    log("_StartPlay rtn=0");
    return 0;
}

void VoicePlatform::finishPlayback() {
    const std::string path = std::move(_playback->path);
    _playback.reset();
    log("_OnPlayCallback=%s", path.c_str());
    _listener.onPlayEnd();
}

bool VoicePlatform::hasPlayback(const char* operation, const char* step) const {
    const char* path = _playback ? _playback->path.c_str() : "";
    log("%s=0,0,%s,(nil)", operation, path);
    if (_playback) log("%s:%s", step, path);
    return bool(_playback);
}

int VoicePlatform::platform_pausePlay() {
    if (!hasPlayback("platform_pausePlay", "_PausePlay")) return UNAVAILABLE;
    if (player()) player()->pause();
    return 0;
}

int VoicePlatform::platform_restartPlay() {
    if (!hasPlayback("platform_restartPlay", "_ResumePlay")) return UNAVAILABLE;
    if (player()) player()->resume();
    return 0;
}

int VoicePlatform::platform_endPlay() {
    if (!hasPlayback("platform_endPlay", "_StopPlay")) return UNAVAILABLE;
    finishPlayback();
    return 0;
}

void VoicePlatform::setVolume(float volume) {
    if (!_isInstalled) return;
    storedVolume = volume;
    if (player()) player()->setVolume(volume);
}

float VoicePlatform::getVolume() const {
    return _isInstalled ? storedVolume : 0;
}

}  // namespace engine
