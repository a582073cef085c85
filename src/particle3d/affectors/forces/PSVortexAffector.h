#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Whirls particles round an axis through itself.
class PSVortexAffector : public PSAffector {
public:
    Vec3 rotationVector;
    /// Radians a second.
    PSDynamicAttribute rotationSpeed = 1;

    void preUpdate(float dt) override {
        const Vec3 axis = ps::rotated(rotationVector, technique->getDerivedOrientation());
        const float angle = rotationSpeed.getValue(technique->getTimeElapsedSinceStart()) * dt;
        _rotation = axis == Vec3::ZERO ? Quaternion() : Quaternion(axis, angle);
        _centre = getDerivedPosition();
    }
    void affectParticle(PSParticle3D& particle, float) override {
        if (particle.freezed) return;
        particle.position = _centre + ps::rotated(particle.position - _centre, _rotation);
        particle.direction = ps::rotated(particle.direction, _rotation);
        particle.orientation = ps::product(_rotation, particle.orientation);
    }

private:
    Quaternion _rotation;
    Vec3 _centre;
};

}  // namespace engine
