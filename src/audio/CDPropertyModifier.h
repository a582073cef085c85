#pragma once

#include <memory>

#include "audio/CDFloatInterpolator.h"
#include "audio/effects/CDSoundEngine.h"
#include "audio/effects/CDSoundSource.h"
#include "audio/music/CDLongAudioSource.h"

namespace engine {

/// Fades, pans or bends a sound, which it keeps alive. It has no clock: its owner tells it how far it has come.
template <typename Target, auto SetProperty, auto Stop>
struct CDPropertyModifier {
    std::shared_ptr<Target> target;
    CDFloatInterpolator interpolator;
    bool stopTargetWhenComplete = false;

    /// It is complete from 1 on.
    void modify(float t) const {
        (target.get()->*SetProperty)(interpolator.interpolate(t));
        if (t >= 1 && stopTargetWhenComplete) (target.get()->*Stop)();
    }
};

using CDSoundSourceFader = CDPropertyModifier<CDSoundSource, &CDSoundSource::setGain, &CDSoundSource::stop>;
using CDSoundSourcePanner = CDPropertyModifier<CDSoundSource, &CDSoundSource::setPan, &CDSoundSource::stop>;
using CDSoundSourcePitchBender = CDPropertyModifier<CDSoundSource, &CDSoundSource::setPitch, &CDSoundSource::stop>;
using CDSoundEngineFader =
    CDPropertyModifier<CDSoundEngine, &CDSoundEngine::setMasterGain, &CDSoundEngine::stopAllSounds>;
using CDLongAudioSourceFader =
    CDPropertyModifier<CDLongAudioSource, &CDLongAudioSource::setVolume, &CDLongAudioSource::pause>;

}  // namespace engine
