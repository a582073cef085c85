#pragma once

#include <memory>
#include <optional>
#include <string>

#include "audio/CDAudioManager.h"
#include "audio/effects/CDBufferManager.h"
#include "base/Ref.h"

namespace engine {

/// The one entry to effects and music. It stays for the life of the process; what stands behind it is made on first
/// use, and goes with `end` and with every restart of the scripts. Names are those of resources.
class SimpleAudioEngine : public Ref {
public:
    static SimpleAudioEngine* getInstance();
    /// Silences and unloads all. The next call starts afresh, with the first volumes.
    static void end();

    void preloadBackgroundMusic(const std::string& name);
    void playBackgroundMusic(const std::string& name, bool loop = true);
    void stopBackgroundMusic() { music().stop(); }
    void pauseBackgroundMusic() { music().pause(); }
    void resumeBackgroundMusic() { manager().resumeBackgroundMusic(); }
    void rewindBackgroundMusic() { music().rewind(); }
    bool willPlayBackgroundMusic() { return manager().willPlayBackgroundMusic(); }
    bool isBackgroundMusicPlaying() { return music().isPlaying(); }

    // From 0 to 1, and independent of each other.
    float getBackgroundMusicVolume() { return music().volume(); }
    void setBackgroundMusicVolume(float volume);
    float getEffectsVolume() { return effects().masterGain(); }
    void setEffectsVolume(float volume);

    /// Gives the sound's id, CD_PLAY_REFUSED or CD_PLAY_NO_SOURCE. An id is that of a source: once a later effect has
    /// taken it, it means that one.
    unsigned playEffect(const std::string& name, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
    void pauseEffect(unsigned id) { effects().pauseSound(id); }
    void resumeEffect(unsigned id) { effects().resumeSound(id); }
    void stopEffect(unsigned id) { effects().stopSound(id); }
    void setSingleEffectVolume(unsigned id, float volume) { effects().setSoundVolume(volume, id); }
    void pauseAllEffects() { effects().pauseAllSounds(); }
    void resumeAllEffects() { effects().resumeAllSounds(); }
    void stopAllEffects() { effects().stopAllSounds(); }

    void preloadEffect(const std::string& name);
    void unloadEffect(const std::string& name);
    void removeUnusedEffects();
    /// Null when the file can't be loaded or no source is free.
    std::shared_ptr<CDSoundSource> soundSourceForFile(const std::string& name);

    // Of effects and music together.
    bool mute() { return manager().mute(); }
    void setMute(bool mute) { manager().setMute(mute); }
    bool enabled() { return manager().enabled(); }
    void setEnabled(bool enabled) { manager().setEnabled(enabled); }

private:
    SimpleAudioEngine() = default;

    static CDAudioManager& manager() { return CDAudioManager::sharedManager(); }
    static CDSoundEngine& effects() { return manager().soundEngine(); }
    static CDLongAudioSource& music() { return manager().backgroundMusic(); }
    CDBufferManager& buffers();
    std::string effectPath(const std::string& name);

    std::optional<CDBufferManager> _buffers;
    std::weak_ptr<CDSoundEngine> _engineOfBuffers;
};

}  // namespace engine
