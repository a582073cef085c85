#pragma once

#include "particle3d/ParticleSystem3D.h"
#include "particle3d/handlers/PSEventHandler.h"

namespace engine {

/// Stops the system that the technique belongs to.
class PSDoStopSystemEventHandler : public PSEventHandler {
public:
    void handle(PSTechnique& technique, PSParticle3D*, float) override {
        if (ParticleSystem3D* system = technique.getParentParticleSystem()) system->stopParticleSystem();
    }
};

}  // namespace engine
