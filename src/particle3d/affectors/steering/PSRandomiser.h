#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Jolts particles from time to time.
class PSRandomiser : public PSAffector {
public:
    float maxDeviationX = 0, maxDeviationY = 0, maxDeviationZ = 0;
    /// Their velocity; else their position.
    bool randomDirection = true;

    void setTimeStep(float seconds) { _timeStep = _timeSinceLastUpdate = seconds; }

    void preUpdate(float dt) override {
        if (technique->getAliveParticleCount() > 0) _update |= ps::tick(_timeSinceLastUpdate, dt, _timeStep);
    }
    void affectParticle(PSParticle3D& particle, float) override {
        if (!_update) return;
        const Vec3 jolt = scaled(ps::randomVector(), {maxDeviationX, maxDeviationY, maxDeviationZ});
        if (randomDirection) {
            particle.direction += jolt;
        } else if (!particle.freezed) {
            particle.position += scaled(jolt, _affectorScale);
        }
    }
    void postUpdate(float) override { _update = false; }

private:
    float _timeStep = 0;
    float _timeSinceLastUpdate = 0;
    bool _update = true;
};

}  // namespace engine
