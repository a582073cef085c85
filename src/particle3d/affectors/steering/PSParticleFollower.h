#pragma once

#include <limits>

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Pulls each particle up to the one before it, as on a string.
class PSParticleFollower : public PSAffector {
public:
    /// Those between the two are brought to the lesser.
    float minDistance = 10;
    float maxDistance = std::numeric_limits<float>::max();

    void affectParticle(PSParticle3D& particle, float) override {
        const Vec3 way = particle.position - _previousPosition;
        const float distance = way.length(), scale = ps::meanOf(_affectorScale);
        if (!_first && distance > std::max(0.0f, scale * minDistance) && distance < scale * maxDistance) {
            particle.position = _previousPosition + way * (scale * minDistance / distance);
        }
        _previousPosition = particle.position;
        _first = false;
    }

protected:
    void onFirstParticle(PSParticle3D&) override { _first = true; }

private:
    Vec3 _previousPosition;
    bool _first = false;
};

}  // namespace engine
