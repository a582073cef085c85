#pragma once

#include "math/AABB.h"
#include "particle3d/affectors/colliders/PSBaseCollider.h"

namespace engine {

/// A box around the affector, along the world's axes.
class PSBoxCollider : public PSBaseCollider {
public:
    float width = 100;
    float height = 100;
    float depth = 100;
    /// Particles are kept inside.
    bool innerCollision = false;

    void preUpdate(float dt) override {
        PSBaseCollider::preUpdate(dt);
        _box = boxAround(getDerivedPosition(), scaled({width, height, depth}, ps::magnitudesOf(_affectorScale)));
    }

protected:
    bool collidesAt(const Vec3& point, const PSParticle3D& particle) const override {
        const bool isPoint = intersectionType == IT_POINT;
        return innerCollision !=
               (isPoint ? _box.containPoint(point) : _box.intersects(boxAround(point, particle.getSize())));
    }
    void respond(PSParticle3D& particle, const Vec3&, float) const override {
        const Vec3 axis = nearestAxis(particle.position);
        if (collisionType == CT_BOUNCE) bounce(particle, axis);
        if (collisionType == CT_FLOW) {
            particle.direction = (particle.direction - scaled(particle.direction, axis)) * -friction;
        }
    }

private:
    static AABB boxAround(const Vec3& centre, const Vec3& size) { return {centre - size / 2, centre + size / 2}; }
    /// That of the face which the point is least far behind.
    Vec3 nearestAxis(const Vec3& point) const {
        const auto lesser = [](float a, float b) { return std::min(a, b); };
        const Vec3 behind = Vec3::map(lesser, point - _box.min, _box.max - point);
        if (behind.x <= std::min(behind.y, behind.z)) return {1, 0, 0};
        return behind.y <= behind.z ? Vec3(0, 1, 0) : Vec3(0, 0, 1);
    }

    AABB _box;
};

}  // namespace engine
