#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Pulls particles towards itself; twice as far away, half as hard.
class PSGravityAffector : public PSAffector {
public:
    float gravity = 1;

    void preUpdate(float) override { _centre = getDerivedPosition(); }
    void affectParticle(PSParticle3D& particle, float dt) override {
        const Vec3 way = _centre - particle.position;
        const float squared = way.lengthSquared();
        if (!(squared > 0)) return;
        const float scale = technique->scaleVelocity * _affectorScale.y;
        const float force = scale * gravity * particle.mass * mass / squared;
        particle.direction += way * (force * dt * specialisationFactor(particle));
    }

private:
    Vec3 _centre;
};

}  // namespace engine
