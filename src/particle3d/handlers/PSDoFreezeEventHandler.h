#pragma once

#include "particle3d/PSParticle3D.h"
#include "particle3d/handlers/PSEventHandler.h"

namespace engine {

/// The particle stays where it is.
class PSDoFreezeEventHandler : public PSEventHandler {
public:
    void handle(PSTechnique&, PSParticle3D* particle, float) override {
        if (particle) particle->freezed = true;
    }
};

}  // namespace engine
