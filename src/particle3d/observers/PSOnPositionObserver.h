#pragma once

#include "particle3d/observers/PSObserver.h"
#include "particle3d/observers/PSThreshold.h"

namespace engine {

/// The particle's place in the world meets the threshold of any axis.
class PSOnPositionObserver : public PSObserver {
public:
    std::optional<PSThreshold<float>> x, y, z;

protected:
    bool observe(const PSParticle3D* particle) override {
        const Vec3& position = particle->position;
        return (x && x->isMetBy(position.x, _observerScale.x)) || (y && y->isMetBy(position.y, _observerScale.y)) ||
               (z && z->isMetBy(position.z, _observerScale.z));
    }
};

}  // namespace engine
