#pragma once

#include "particle3d/PSParticle3D.h"
#include "particle3d/handlers/PSEventHandler.h"

namespace engine {

/// The particle ends in the next step.
class PSDoExpireEventHandler : public PSEventHandler {
public:
    void handle(PSTechnique&, PSParticle3D* particle, float) override {
        if (particle) particle->timeToLive = 0;
    }
};

}  // namespace engine
