#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Turns the particles' pictures about the axis of view. Angles are radians.
class PSTextureRotator : public PSAffector {
public:
    /// Of a new particle.
    PSDynamicAttribute rotation = 0;
    PSDynamicAttribute rotationSpeed = 10;
    /// Each keeps the speed it began with.
    bool useOwnRotationSpeed = false;

    void initParticle(PSParticle3D& particle) override {
        particle.zRotation = rotation.getValue(technique->getTimeElapsedSinceStart());
        particle.zRotationSpeed = rotationSpeed.getValue(particle.timeFraction);
    }
    void affectParticle(PSParticle3D& particle, float dt) override {
        const float speed =
            useOwnRotationSpeed ? particle.zRotationSpeed : rotationSpeed.getValue(particle.timeFraction);
        ps::tick(particle.zRotation, speed * dt, ps::fullTurn);
    }
};

}  // namespace engine
