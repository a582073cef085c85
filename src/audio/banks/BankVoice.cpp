#include "audio/banks/BankVoice.h"

#include <cmath>

namespace engine::wwise {

static constexpr float highestGain = 16;
static constexpr float lowestPitch = 1.0f / 64;
static constexpr float highestPitch = 64;

/// What is no number gives the lower bound.
static float bounded(float value, float lowest, float highest) {
    return value > lowest ? std::min(value, highest) : lowest;
}

BankVoice::BankVoice(std::shared_ptr<BankSound> sound, bool loop) : _sound(std::move(sound)), _loop(loop) {
    alGenSources(1, &_source);
    alSourcei(_source, AL_BUFFER, static_cast<ALint>(_sound->buffer()));
    alSourcei(_source, AL_LOOPING, loop);
    alSourcef(_source, AL_MAX_GAIN, highestGain);
    alSourcef(_source, AL_ROLLOFF_FACTOR, 0);  // The player reckons with the distance itself.
}

BankVoice::~BankVoice() {
    alDeleteSources(1, &_source);
}

bool BankVoice::hasEnded() const {
    // A loop stops only with its device, and plays again on the next one.
    return _isPastItsEnd || !_source || (!_loop && sourceState(_source) == AL_STOPPED);
}

void BankVoice::pause() {
    alSourcePause(_source);
    if (sourceState(_source) == AL_PAUSED) _isWaiting = true;
}

void BankVoice::seek(float seconds) {
    if (_loop) seconds = std::fmod(seconds, _sound->seconds());
    _isPastItsEnd = seconds >= _sound->seconds();
    if (!_isPastItsEnd) alSourcef(_source, AL_SEC_OFFSET, seconds);
}

void BankVoice::setGain(float gain) {
    gain = bounded(gain, 0, highestGain);
    if (std::exchange(_gain, gain) != gain) alSourcef(_source, AL_GAIN, gain);
}

void BankVoice::setPitch(float pitch) {
    pitch = bounded(pitch, lowestPitch, highestPitch);
    if (std::exchange(_pitch, pitch) != pitch) alSourcef(_source, AL_PITCH, pitch);
}

void BankVoice::setDirection(const Vec3& direction) {
    if (std::exchange(_direction, direction) == direction) return;
    alSource3f(_source, AL_POSITION, direction.x, direction.y, -direction.z);  // OpenAL's listener looks along -z.
}

void BankVoice::setSend(size_t index, const std::shared_ptr<Reverb>& reverb, float share) {
    Send& send = _sends[index];
    share = bounded(share, 0, 1);
    if (send.reverb == reverb && send.share == share) return;

    // A send has no gain of its own, but a filter has; the source keeps a copy of it.
    ALuint filter = 0;
    alGenFilters(1, &filter);
    alFilteri(filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    alFilterf(filter, AL_LOWPASS_GAIN, share);
    const ALuint slot = reverb ? reverb->slot() : AL_EFFECTSLOT_NULL;
    alSource3i(_source, AL_AUXILIARY_SEND_FILTER, static_cast<ALint>(slot), static_cast<ALint>(index),
               static_cast<ALint>(filter));
    alDeleteFilters(1, &filter);
    send = {reverb, share};
}

}  // namespace engine::wwise
