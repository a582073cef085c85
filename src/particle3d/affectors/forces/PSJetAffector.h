#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Speeds particles up by a share of their speed; one that stands still sets off the way it was emitted.
class PSJetAffector : public PSAffector {
public:
    PSDynamicAttribute acceleration = 1;

    void initParticle(PSParticle3D& particle) override {
        particle.emissionDirection = ps::rotated(particle.emissionDirection, technique->getDerivedOrientation());
    }
    void affectParticle(PSParticle3D& particle, float dt) override {
        const Vec3 heading = particle.direction == Vec3::ZERO ? particle.emissionDirection : particle.direction;
        particle.direction += heading * (dt * acceleration.getValue(particle.timeFraction));
    }
};

}  // namespace engine
