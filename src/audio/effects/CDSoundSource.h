#pragma once

#include <memory>

#include "audio/CDAudioInterruptProtocol.h"
#include "audio/al.h"

namespace engine {

class CDSoundEngine;

/// One of the engine's sources, reserved for direct control: no other effect takes it while this lives. Once the engine
/// has gone it does nothing.
class CDSoundSource : public CDAudioInterruptProtocol {
public:
    /// See CDSoundEngine::soundSourceForSound.
    CDSoundSource(CDSoundEngine& engine, int sourceIndex);
    ~CDSoundSource() override;

    int soundId() const { return _soundId; }
    /// Stops the sound before it.
    bool setSoundId(int soundId);
    float durationInSeconds() const;

    // False when OpenAL reports an error.
    bool play();
    bool stop();
    bool pause();
    bool rewind();
    bool isPlaying() const { return sourceState(source()) == AL_PLAYING; }
    ALenum lastError() const { return _lastError; }

    float pitch() const { return _pitch; }
    void setPitch(float pitch);
    float pan() const { return _pan; }
    void setPan(float pan);
    /// Whether muted or not.
    float gain() const { return _gain; }
    void setGain(float gain);
    bool looping() const { return sourceInteger(source(), AL_LOOPING); }
    void setLooping(bool looping);

private:
    void onMuteChanged() override { setGain(_gain); }
    void onEnabledChanged() override;

    /// 0 without the engine: a later one may have a source of the same name.
    ALuint source() const;
    template <typename... Values>
    bool send(void (*operation)(ALuint, Values...), std::type_identity_t<Values>... values);

    std::weak_ptr<CDSoundEngine> _engine;
    int _sourceIndex;
    int _soundId = -1;
    float _pitch = 1;
    float _pan = 0;
    float _gain = 1;
    ALenum _lastError = AL_NO_ERROR;
};

}  // namespace engine
