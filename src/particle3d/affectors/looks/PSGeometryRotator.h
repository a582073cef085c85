#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Turns particles in space, which balls and models show.
class PSGeometryRotator : public PSAffector {
public:
    /// Without one, each particle begins turned at random, with an axis of its own.
    std::optional<Vec3> rotationAxis;
    /// Radians a second.
    PSDynamicAttribute rotationSpeed = 10;
    /// Each keeps the speed it began with.
    bool useOwnRotationSpeed = false;

    void initParticle(PSParticle3D& particle) override {
        if (useOwnRotationSpeed) particle.rotationSpeed = rotationSpeed.getValue(particle.timeFraction);
        if (rotationAxis) return;
        const Vec3 part = ps::randomVector();
        particle.orientation = Quaternion(part.x, part.y, part.z, ps::randomSigned()).getNormalized();
        particle.rotationAxis = Vec3(ps::randomUnit(), ps::randomUnit(), ps::randomUnit()).getNormalized();
    }
    void affectParticle(PSParticle3D& particle, float dt) override {
        const Vec3 axis = rotationAxis.value_or(particle.rotationAxis);
        const float speed =
            useOwnRotationSpeed ? particle.rotationSpeed : rotationSpeed.getValue(particle.timeFraction);
        if (axis != Vec3::ZERO) particle.orientation = ps::product({axis, speed * dt}, particle.orientation);
    }
};

}  // namespace engine
