#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "audio/CDAudioInterruptProtocol.h"

namespace engine {

class StreamPlayer;

/// A channel for music: it plays one file at a time, and keeps its volume and loop setting from file to file.
class CDLongAudioSource : public CDAudioInterruptProtocol {
public:
    CDLongAudioSource();
    ~CDLongAudioSource() override;

    /// Makes the file the one that `play` plays. Until then, what sounds goes on.
    void load(const std::string& path);
    const std::string& audioSourceFilePath() const { return _next ? _next->path : _track.path; }
    /// That of the file played last; null when there is none, or it couldn't be opened.
    StreamPlayer* audioSourcePlayer() const { return _track.player.get(); }

    void play();
    void stop();
    void pause();
    void resume();
    /// Plays from the start, also what was stopped or paused.
    void rewind();
    bool isPlaying() const;
    bool paused() const;

    /// Stops it and remembers where, if it plays; the second goes on from there.
    void systemPause();
    void systemResume();

    float volume() const { return _volume; }
    void setVolume(float volume);
    int64_t numberOfLoops() const { return _numberOfLoops; }
    /// Below 0 it plays for ever, else once.
    void setNumberOfLoops(int64_t loops);

    std::function<void()> cdAudioSourceDidFinishPlaying;
    std::function<void()> cdAudioSourceFileDidChange;

private:
    struct Track {
        std::string path;
        std::unique_ptr<StreamPlayer> player;
    };

    void onMuteChanged() override { applySettings(); }
    void onEnabledChanged() override;

    void applySettings();
    void takeNextTrack();
    std::unique_ptr<StreamPlayer> openPlayer(const std::string& path);
    void playWhatWaits();

    Track _track;
    std::optional<Track> _next;  // Loaded, and not played yet.
    float _volume = 1;
    int64_t _numberOfLoops = 0;
    std::optional<double> _systemPauseLocation;
    bool _isWaiting = false;  // It should play, and couldn't be opened: perhaps there was no sound output yet.
};

}  // namespace engine
