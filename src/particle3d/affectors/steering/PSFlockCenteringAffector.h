#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Draws particles to where their middle was in the step before.
class PSFlockCenteringAffector : public PSAffector {
public:
    void preUpdate(float) override {
        _average = _count > 0 ? _sum / _count : getDerivedPosition();
        _sum = {};
        _count = 0;
    }
    void affectParticle(PSParticle3D& particle, float dt) override {
        _sum += particle.position;
        ++_count;
        particle.direction += (_average - particle.position) * dt;
    }

private:
    Vec3 _average;
    Vec3 _sum;
    float _count = 0;
};

}  // namespace engine
