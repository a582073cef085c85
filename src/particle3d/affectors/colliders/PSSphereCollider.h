#pragma once

#include "particle3d/affectors/colliders/PSBaseCollider.h"

namespace engine {

/// A ball around the affector.
class PSSphereCollider : public PSBaseCollider {
public:
    float radius = 100;
    /// Particles are kept inside.
    bool innerCollision = false;

    void preUpdate(float dt) override {
        PSBaseCollider::preUpdate(dt);
        _centre = getDerivedPosition();
    }

protected:
    bool collidesAt(const Vec3& point, const PSParticle3D&) const override {
        return intersectionType == IT_POINT && innerCollision == (point.distance(_centre) > scaledRadius());
    }
    void respond(PSParticle3D& particle, const Vec3& contact, float) const override {
        if (contact == _centre) return;
        const Vec3 outwards = (contact - _centre).getNormalized();
        if (collisionType == CT_BOUNCE) bounce(particle, outwards);
        if (collisionType == CT_FLOW) particle.position = _centre + outwards * scaledRadius();
    }

private:
    float scaledRadius() const { return radius * ps::meanOf(_affectorScale); }

    Vec3 _centre;
};

}  // namespace engine
