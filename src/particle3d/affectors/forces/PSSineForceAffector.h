#pragma once

#include "particle3d/affectors/forces/PSBaseForceAffector.h"

namespace engine {

/// A force that swings to and fro. Each swing draws its frequency, in radians a second, between two.
class PSSineForceAffector : public PSBaseForceAffector {
public:
    void setFrequencyMin(float frequency) {
        _frequencyMin = frequency;
        if (frequency > _frequencyMax) _frequency = frequency;
    }
    void setFrequencyMax(float frequency) { _frequency = _frequencyMax = frequency; }

    void preUpdate(float dt) override {
        _angle += _frequency * dt;
        _scaledVector = forceVector * (dt * std::sin(_angle));
        if (_angle <= ps::fullTurn) return;
        _angle = 0;
        if (_frequencyMin != _frequencyMax) _frequency = ps::randomBetween(_frequencyMin, _frequencyMax);
    }
    void affectParticle(PSParticle3D& particle, float) override { push(particle, 1); }

private:
    float _frequencyMin = 1;
    float _frequencyMax = 1;
    float _frequency = 1;
    /// Beyond a swing's end, so that the first step begins one.
    float _angle = 361;
};

}  // namespace engine
