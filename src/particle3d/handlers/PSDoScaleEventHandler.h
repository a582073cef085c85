#pragma once

#include "particle3d/PSParticle3D.h"
#include "particle3d/handlers/PSEventHandler.h"

namespace engine {

/// Shortens the particle's life, or speeds it up.
class PSDoScaleEventHandler : public PSEventHandler {
public:
    enum ScaleType { TIME_TO_LIVE, VELOCITY };

    ScaleType scaleType = TIME_TO_LIVE;
    /// In a second of events.
    float scaleFraction = 0.2f;

    void handle(PSTechnique&, PSParticle3D* particle, float dt) override {
        if (!particle) return;
        if (scaleType == VELOCITY) particle->direction *= 1 + scaleFraction * dt;
        if (scaleType == TIME_TO_LIVE) particle->timeToLive *= 1 - scaleFraction * dt;
    }
};

}  // namespace engine
