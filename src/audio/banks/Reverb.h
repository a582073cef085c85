#pragma once

#include <algorithm>

#include "audio/al.h"

namespace engine::wwise {

/// What an aux bus does to the sounds sent to it. Made and ended with the banks' context in force.
class Reverb {
public:
    explicit Reverb(float seconds) {
        ALuint effect = 0;
        alGenEffects(1, &effect);
        alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
        alEffectf(effect, AL_REVERB_DECAY_TIME,
                  std::clamp(seconds, AL_REVERB_MIN_DECAY_TIME, AL_REVERB_MAX_DECAY_TIME));
        alGenAuxiliaryEffectSlots(1, &_slot);
        alAuxiliaryEffectSloti(_slot, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(effect));
        alDeleteEffects(1, &effect);
    }
    ~Reverb() { alDeleteAuxiliaryEffectSlots(1, &_slot); }
    Reverb(const Reverb&) = delete;
    Reverb& operator=(const Reverb&) = delete;

    ALuint slot() const { return _slot; }

private:
    ALuint _slot = 0;
};

}  // namespace engine::wwise
