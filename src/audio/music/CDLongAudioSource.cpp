#include "audio/music/CDLongAudioSource.h"

#include <utility>

#include "audio/NotificationCenter.h"
#include "audio/StreamPlayer.h"
#include "audio/consoleLog.h"

namespace engine {

CDLongAudioSource::CDLongAudioSource() {
    NotificationCenter::getInstance().addObserver(this, audioDeviceOpened, [this] { playWhatWaits(); });
}

CDLongAudioSource::~CDLongAudioSource() {
    NotificationCenter::getInstance().removeObserver(this);
    consoleLog("Audio::CDLongAudioSource - deallocating %s", audioSourceFilePath().c_str());
}

void CDLongAudioSource::load(const std::string& path) {
    const auto holdsIt = [&path](const Track& track) { return track.player && track.path == path; };
    if (holdsIt(_track)) {
        _next.reset();
        return;
    }
    if (_next && holdsIt(*_next)) return;

    consoleLog("Audio::CDLongAudioSource - Loading new audio source %s", path.c_str());
    _next = Track{path, openPlayer(path)};
    if (_next->player && cdAudioSourceFileDidChange) cdAudioSourceFileDidChange();
}

std::unique_ptr<StreamPlayer> CDLongAudioSource::openPlayer(const std::string& path) {
    auto player = StreamPlayer::open(AudioDevice::User::MUSIC, path);
    if (!player) {
        consoleLog("Audio::CDLongAudioSource - Error initialising audio player: %s", path.c_str());
        return nullptr;
    }
    player->setFinishCallback([this] {
        consoleLog("Audio::CDLongAudioSource - audio player finished");
        // A copy: it may end this source.
        if (const auto finished = cdAudioSourceDidFinishPlaying) finished();
    });
    return player;
}

void CDLongAudioSource::takeNextTrack() {
    if (!_next) return;
    _track = *std::exchange(_next, std::nullopt);
    applySettings();
}

void CDLongAudioSource::play() {
    if (!enabled()) {
        consoleLog("Audio::CDLongAudioSource long audio source didn't play because it is disabled");
        return;
    }
    _systemPauseLocation.reset();
    takeNextTrack();
    _isWaiting = !_track.player;
    if (_track.player) _track.player->play();
}

void CDLongAudioSource::playWhatWaits() {
    if (!_isWaiting || _track.path.empty()) return;
    _track.player = openPlayer(_track.path);
    _isWaiting = false;
    applySettings();
    if (_track.player) _track.player->play();
}

void CDLongAudioSource::stop() {
    _isWaiting = false;
    _systemPauseLocation.reset();
    if (_track.player) _track.player->stop();
}

void CDLongAudioSource::pause() {
    _isWaiting = false;
    if (_track.player) _track.player->pause();
}

void CDLongAudioSource::resume() {
    if (_track.player) _track.player->resume();
}

void CDLongAudioSource::rewind() {
    if (isPlaying() || paused()) {
        _track.player->seek(0);
        _track.player->play();
    } else {
        stop();
        play();
    }
}

bool CDLongAudioSource::isPlaying() const {
    return _track.player && _track.player->isPlaying();
}

bool CDLongAudioSource::paused() const {
    return _track.player && _track.player->isPaused();
}

void CDLongAudioSource::systemPause() {
    if (!isPlaying()) return;
    const double location = _track.player->position();
    stop();
    _systemPauseLocation = location;
}

void CDLongAudioSource::systemResume() {
    if (!_systemPauseLocation) return;
    _track.player->seek(*std::exchange(_systemPauseLocation, std::nullopt));
    _track.player->play();
}

void CDLongAudioSource::setVolume(float volume) {
    _volume = volume;
    applySettings();
}

void CDLongAudioSource::setNumberOfLoops(int64_t loops) {
    _numberOfLoops = loops;
    applySettings();
}

void CDLongAudioSource::applySettings() {
    if (!_track.player) return;
    _track.player->setVolume(mute() ? 0 : _volume);
    _track.player->setLooping(_numberOfLoops < 0);
}

void CDLongAudioSource::onEnabledChanged() {
    if (!enabled()) stop();
}

}  // namespace engine
