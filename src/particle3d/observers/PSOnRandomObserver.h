#pragma once

#include "particle3d/observers/PSObserver.h"
#include "particle3d/particleMath.h"

namespace engine {

/// A number from 0 to 1, drawn once a step, is above the threshold. The handlers get no particle.
class PSOnRandomObserver : public PSObserver {
public:
    float randomThreshold = 0.5f;

    void preUpdateObserver(float dt) override {
        PSObserver::preUpdateObserver(dt);
        handleObserve(nullptr, dt);
    }
    void updateObserver(PSParticle3D&, float, bool) override {}

protected:
    bool observe(const PSParticle3D*) override { return ps::randomUnit() > randomThreshold; }
};

}  // namespace engine
