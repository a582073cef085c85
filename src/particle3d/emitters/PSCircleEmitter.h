#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// Particles begin on a circle around the emitter: anywhere, or each a step further. Angles are radians.
class PSCircleEmitter : public PSEmitter {
public:
    float radius = 100;
    bool random = true;
    float startAngle = 0;
    float step = 0.1f;

    /// Until then the circle lies flat.
    void setNormal(const Vec3& normal) { _orientation = ps::turnFromUp(normal); }

    void notifyStart() override {
        PSEmitter::notifyStart();
        _circleAngle = startAngle;
    }

protected:
    void initParticlePosition(PSParticle3D& particle) override {
        _circleAngle = random ? ps::randomUnit() * ps::fullTurn : _circleAngle + step;
        if (_circleAngle > ps::fullTurn) _circleAngle -= ps::fullTurn;
        const Vec3 offset = ps::rotated(scaled(outwards() * radius, _emitterScale), _orientation);
        place(particle, getDerivedPosition() + ps::rotated(offset, technique->getDerivedOrientation()));
    }
    Vec3 initParticleDirection(PSParticle3D& particle) override {
        return autoDirection ? spread(ps::rotated(outwards(), _orientation))
                             : PSEmitter::initParticleDirection(particle);
    }

private:
    Vec3 outwards() const { return {std::cos(_circleAngle), 0, std::sin(_circleAngle)}; }

    Quaternion _orientation;
    float _circleAngle = 0;
};

}  // namespace engine
