#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Moves each particle along the shape of a curve, once in its life, from wherever it is.
class PSPathFollower : public PSAffector {
public:
    void addPoint(const Vec3& point) { _spline.addPoint(point); }
    void clearPoints() { _spline.clear(); }

    void affectParticle(PSParticle3D& particle, float dt) override {
        if (particle.totalTimeToLive == 0) return;
        const auto placeAt = [&](float age) { return _spline.interpolate(age / particle.totalTimeToLive); };
        particle.position += scaled(placeAt(particle.getAge() + dt) - placeAt(particle.getAge()), _affectorScale);
    }

private:
    PSSimpleSpline _spline;
};

}  // namespace engine
