#pragma once

// OpenAL with the extensions that are used: a context for each thread, and reverberation.
#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

namespace engine {

inline ALint sourceInteger(ALuint source, ALenum attribute) {
    ALint value = 0;
    alGetSourcei(source, attribute, &value);
    return value;
}

/// AL_INITIAL, AL_PLAYING, AL_PAUSED or AL_STOPPED; 0 for what is no source.
inline ALint sourceState(ALuint source) {
    return sourceInteger(source, AL_SOURCE_STATE);
}

}  // namespace engine
