#pragma once

#include "particle3d/observers/PSObserver.h"
#include "particle3d/observers/PSThreshold.h"

namespace engine {

/// The particle's age, or the system's time, meets the threshold.
class PSOnTimeObserver : public PSObserver {
public:
    PSThreshold<float> threshold{GREATER_THAN};
    bool sinceStartSystem = false;

    void preUpdateObserver(float dt) override {
        PSObserver::preUpdateObserver(dt);
        // The system's time passes without particles too.
        if (sinceStartSystem && technique->getAliveParticleCount() == 0) handleObserve(nullptr, dt);
    }

protected:
    bool observe(const PSParticle3D* particle) override {
        const float time = sinceStartSystem ? technique->getTimeElapsedSinceStart() : particle->getAge();
        return threshold.isMetBy(time, 1, 0.01);
    }
};

}  // namespace engine
