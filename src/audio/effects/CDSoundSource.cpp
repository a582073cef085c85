#include "audio/effects/CDSoundSource.h"

#include "audio/consoleLog.h"
#include "audio/effects/CDSoundEngine.h"

namespace engine {

CDSoundSource::CDSoundSource(CDSoundEngine& engine, int sourceIndex)
    : _engine(engine.weak_from_this()), _sourceIndex(sourceIndex) {
    engine._sources[sourceIndex].reserved = true;
    setPitch(1);
    setPan(0);
    setGain(1);
    setLooping(false);
}

CDSoundSource::~CDSoundSource() {
    consoleLog("Audio::CDSoundSource deallocated %i", _sourceIndex);
    const auto engine = _engine.lock();
    if (!engine) return;
    consoleLog("Audio::CDSoundEngine _soundSourcePreRelease %i", _sourceIndex);
    engine->_sources[_sourceIndex].reserved = false;
}

ALuint CDSoundSource::source() const {
    const auto engine = _engine.lock();
    return engine ? engine->_sources[_sourceIndex].name : 0;
}

template <typename... Values>
bool CDSoundSource::send(void (*operation)(ALuint, Values...), std::type_identity_t<Values>... values) {
    alGetError();
    operation(source(), values...);
    _lastError = alGetError();
    return _lastError == AL_NO_ERROR;
}

bool CDSoundSource::setSoundId(int soundId) {
    const auto engine = _engine.lock();
    if (!engine || !engine->attach(_sourceIndex, soundId)) return false;
    _soundId = soundId;
    return true;
}

float CDSoundSource::durationInSeconds() const {
    const auto engine = _engine.lock();
    return engine ? engine->bufferDurationInSeconds(_soundId) : -1;
}

bool CDSoundSource::play() {
    if (!enabled()) return false;
    if (send(alSourcePlay)) return true;
    CDSoundEngine::reportLostContext("CDSoundSource");
    return false;
}

bool CDSoundSource::stop() {
    return send(alSourceRewind);
}

bool CDSoundSource::pause() {
    return send(alSourcePause);
}

bool CDSoundSource::rewind() {
    return send(alSourceRewind);
}

void CDSoundSource::setPitch(float pitch) {
    if (send(alSourcef, AL_PITCH, pitch)) _pitch = pitch;
}

void CDSoundSource::setPan(float pan) {
    if (send(alSource3f, AL_POSITION, pan, 0, 0)) _pan = pan;
}

void CDSoundSource::setGain(float gain) {
    if (send(alSourcef, AL_GAIN, mute() ? 0 : gain)) _gain = gain;
}

void CDSoundSource::setLooping(bool looping) {
    send(alSourcei, AL_LOOPING, looping);
}

void CDSoundSource::onEnabledChanged() {
    if (!enabled()) stop();
}

}  // namespace engine
