#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Adds to the speed of particles, or takes from it.
class PSScaleVelocityAffector : public PSAffector {
public:
    /// In a second.
    PSDynamicAttribute scaleVelocity = 1;
    bool sinceStartSystem = false;
    /// No particle is slowed so much that it turns round.
    bool stopAtFlip = false;

    void affectParticle(PSParticle3D& particle, float dt) override {
        const float speed = particle.direction.length();
        const float changed = speed + dt * scaleVelocity.getValue(timeFor(particle, sinceStartSystem));
        if (speed > 0 && !(stopAtFlip && changed < 0)) particle.direction = particle.direction / speed * changed;
    }
};

}  // namespace engine
