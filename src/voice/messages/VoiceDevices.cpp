#include "voice/messages/VoiceDevices.h"

#include <cmath>

#include "audio/StreamPlayer.h"
#include "base/Scheduler.h"
#include "files/plainFiles.h"
#include "voice/messages/Recorder.h"

namespace engine {

VoiceDevices::VoiceDevices() = default;
VoiceDevices::~VoiceDevices() = default;

int VoiceDevices::startRecord() {
    if (_recorder) return 0;
    _recorder = Recorder::start(1, [callback = _onRecordData](std::span<short> samples) {
        if (callback) callback(samples.data(), static_cast<int>(samples.size_bytes()));
    });
    return _recorder ? 0 : NO_MICROPHONE;
}

int VoiceDevices::endRecord() {
    _recorder.reset();
    return 0;
}

int VoiceDevices::startPlay(const char* wavPath, float ratio) {
    const std::optional<std::string> bytes = readPlainFile(wavPath);
    if (!bytes) return 1;
    if (_playback) return 0;

    Data file;
    file.copy(bytes->data(), std::ssize(*bytes));
    _playback =
        std::make_shared<Playback>(Playback{wavPath, StreamPlayer::open(AudioDevice::User::VOICE, std::move(file))});
    const auto finish = [this, playback = std::weak_ptr(_playback)] {
        if (!playback.expired()) stopPlay();
    };
    if (!player()) {
        Scheduler::getMain()->performFunctionInMainThread(finish);
        return 0;
    }
    player()->setFinishCallback(finish);
    player()->setVolume(_volume);
    if (ratio > 0 && ratio <= 1) player()->seek(std::trunc(ratio * static_cast<float>(player()->duration())));
    player()->play();
    return 0;
}

int VoiceDevices::stopPlay() {
    if (!_playback) return 0;
    const std::string path = std::move(_playback->path);
    _playback.reset();
    if (_onPlayEnd) _onPlayEnd(path.c_str());
    return 0;
}

int VoiceDevices::pausePlay() {
    if (player()) player()->pause();
    return 0;
}

int VoiceDevices::resumePlay() {
    if (player()) player()->resume();
    return 0;
}

void VoiceDevices::setPlayVolume(float volume) {
    _volume = volume;
    if (player()) player()->setVolume(volume);
}

}  // namespace engine
