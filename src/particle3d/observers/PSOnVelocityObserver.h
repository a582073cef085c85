#pragma once

#include "particle3d/observers/PSObserver.h"
#include "particle3d/observers/PSThreshold.h"

namespace engine {

/// The particle's speed meets the threshold.
class PSOnVelocityObserver : public PSObserver {
public:
    PSThreshold<float> velocityThreshold;

protected:
    bool observe(const PSParticle3D* particle) override {
        const float scale = technique->scaleVelocity;
        return velocityThreshold.isMetBy(particle->calculateVelocity(), scale, 0.01);
    }
};

}  // namespace engine
