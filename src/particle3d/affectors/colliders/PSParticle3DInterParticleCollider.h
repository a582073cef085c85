#pragma once

#include "particle3d/affectors/colliders/PSBaseCollider.h"

namespace engine {

/// Knows how two particles rebound from each other. It looks for no such pairs itself, so a step changes nothing.
class PSParticle3DInterParticleCollider : public PSBaseCollider {
public:
    enum CollisionResponse { IPCR_AVERAGE_VELOCITY, IPCR_ANGLE_BASED_VELOCITY };
    friend PSWords wordsOf(CollisionResponse) { return {"average_velocity", "angle_based_velocity"}; }

    /// Multiplies the particles' radii.
    float adjustment = 1;
    CollisionResponse collisionResponse = IPCR_AVERAGE_VELOCITY;

    /// False, and no change, when they don't touch.
    bool collidePair(PSParticle3D& a, PSParticle3D& b) const {
        if (!((a.radius + b.radius) * adjustment > a.position.distance(b.position))) return false;
        const Vec3 apart = (a.position - b.position).getNormalized();
        const float average = (a.direction.length() + b.direction.length()) / 2;
        const auto speedOf = [&](const PSParticle3D& particle) {
            if (collisionResponse == IPCR_AVERAGE_VELOCITY) return average;
            return Vec3::map([](float value) { return std::abs(value); }, particle.direction).dot(apart);
        };
        a.direction = apart * (speedOf(a) * b.mass * bouncyness);
        b.direction = -apart * (speedOf(b) * a.mass * bouncyness);
        a.eventFlags |= PEF_COLLIDED;
        b.eventFlags |= PEF_COLLIDED;
        return true;
    }
};

}  // namespace engine
