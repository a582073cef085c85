#pragma once

#include "particle3d/affectors/colliders/PSBaseCollider.h"

namespace engine {

/// A plane through the affector, whose position isn't scaled with the system.
class PSPlaneCollider : public PSBaseCollider {
public:
    /// Taken as it is. As long as it is zero, every particle collides in every step.
    Vec3 normal;

    void onRescaled(const Vec3&) override { _height = normal.dot(getDerivedPosition()); }

protected:
    bool collidesAt(const Vec3& point, const PSParticle3D&) const override {
        return intersectionType == IT_POINT && normal.dot(point) <= _height;
    }
    void respond(PSParticle3D& particle, const Vec3&, float dt) const override {
        if (collisionType == CT_BOUNCE) bounce(particle, normal);
        if (collisionType == CT_FLOW) particle.position += normal * (particle.direction.length() * dt);
    }

private:
    float _height = 0;
};

}  // namespace engine
