#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Keeps particles out of a shape, or in it. A kind says where they mustn't be, and how they are turned away.
class PSBaseCollider : public PSAffector {
public:
    /// What a particle counts as. Only the box collider notices boxes.
    enum IntersectionType { IT_POINT, IT_BOX };
    friend PSWords wordsOf(IntersectionType) { return {"point", "box"}; }
    enum CollisionType { CT_NONE, CT_BOUNCE, CT_FLOW };
    friend PSWords wordsOf(CollisionType) { return {"", "bounce", "flow"}; }

    /// The share of its spin that a particle loses.
    float friction = 0;
    /// The share of its speed that it keeps in a bounce.
    float bouncyness = 1;
    IntersectionType intersectionType = IT_POINT;
    CollisionType collisionType = CT_BOUNCE;

    void preUpdate(float dt) override { _velocityScale = dt * technique->scaleVelocity; }
    void affectParticle(PSParticle3D& particle, float dt) override {
        const Vec3 move = particle.direction * _velocityScale;
        Vec3 contact = particle.position;
        if (collidesAt(contact, particle)) {
            particle.position -= move;
        } else if (!collidesAt(contact += move, particle)) {
            return;
        }
        respond(particle, contact, dt);
        applyCollisionSpin(particle);
        particle.eventFlags |= PEF_COLLIDED;
    }

protected:
    /// Would the particle be on the wrong side there?
    virtual bool collidesAt(const Vec3& /*point*/, const PSParticle3D&) const { return false; }
    /// `contact` is where it was found to be so.
    virtual void respond(PSParticle3D&, const Vec3& /*contact*/, float /*dt*/) const {}

    void bounce(PSParticle3D& particle, const Vec3& normal) const {
        particle.direction = (particle.direction - normal * (2 * particle.direction.dot(normal))) * bouncyness;
    }

private:
    void applyCollisionSpin(PSParticle3D& particle) const {
        if (particle.particleType != PT_VISUAL) return;
        const float factor = ps::randomUnit() > 0.5f ? 1 - friction : friction - 1;
        particle.rotationSpeed *= factor;
        particle.zRotationSpeed *= factor;
    }

    float _velocityScale = 1;
};

}  // namespace engine
