#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "audio/CDAudioInterruptTargetGroup.h"
#include "audio/effects/CDSoundEngine.h"
#include "audio/music/CDLongAudioSource.h"

namespace engine {

/// Owns the effect engine and two channels of music, mutes and disables them together, and decides what they do while
/// the game is in the background or interrupted. Main thread only.
class CDAudioManager : public CDAudioInterruptTargetGroup {
public:
    /// Only the first makes a difference on a desktop, where all programs share the output: it plays no music.
    enum class Mode { EFFECTS_ONLY, EFFECTS_PLUS_MUSIC, MUSIC_UNLESS_OTHER_AUDIO, MEDIA_PLAYBACK, PLAY_AND_RECORD };
    enum class State { NOT_INITIALISED, INITIALISING, INITIALISED };
    enum class ResignBehavior { DO_NOTHING, STOP_AND_RESUME, STOP };

    /// Made on first use, which posts kCDN_AudioManagerInitialised.
    static CDAudioManager& sharedManager();
    static State sharedManagerState();
    /// For the manager that is made later.
    static void configure(Mode mode);
    /// Opens the device, which may take a while, on a worker.
    static void initAsynchronously(Mode mode);
    static void end();

    void setMode(Mode mode);
    CDSoundEngine& soundEngine() const { return *_soundEngine; }
    /// 0, the background music, or 1.
    CDLongAudioSource& audioSourceForChannel(size_t channel) const { return *_channels.at(channel); }
    CDLongAudioSource& audioSourceLoad(const std::string& path, size_t channel);
    CDLongAudioSource& backgroundMusic() const { return *_channels[0]; }

    bool willPlayBackgroundMusic() const { return _mode != Mode::EFFECTS_ONLY; }
    /// From the beginning.
    void playBackgroundMusic(const std::string& path, bool loop);
    void resumeBackgroundMusic();
    void setBackgroundMusicCompletionListener(std::function<void()> listener) { _onCompletion = std::move(listener); }

    /// With `autoHandle` the three below follow the application's notifications.
    void setResignBehavior(ResignBehavior behavior, bool autoHandle);
    void applicationWillResignActive();
    void applicationDidBecomeActive();
    void applicationWillTerminate();

    /// Takes the effects' context away; the next effect that is played brings it back.
    void audioSessionInterrupted();
    void audioSessionResumed();

private:
    explicit CDAudioManager(Mode mode);
    ~CDAudioManager() override;

    bool mayPlayMusic(const char* operation) const;
    void badAlContextHandler();

    std::shared_ptr<CDSoundEngine> _soundEngine;
    std::array<std::shared_ptr<CDLongAudioSource>, 2> _channels;
    std::function<void()> _onCompletion;
    Mode _mode;
    ResignBehavior _resignBehavior = ResignBehavior::DO_NOTHING;
    bool _resigned = false;
    bool _interrupted = false;
};

}  // namespace engine
