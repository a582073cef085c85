#pragma once

#include "particle3d/affectors/PSAffector.h"
#include "particle3d/handlers/PSEventHandler.h"

namespace engine {

/// Lets an affector, enabled or not, work on the particle.
class PSDoAffectorEventHandler : public PSEventHandler {
public:
    std::string affectorName;
    /// With what the affector does before and after a step's particles.
    bool prePost = false;

    void handle(PSTechnique& technique, PSParticle3D* particle, float dt) override {
        PSAffector* affector = particle ? technique.findPart(&PSTechnique::getAffector, affectorName) : nullptr;
        if (!affector) return;
        if (prePost) affector->preUpdate(dt);
        affector->affectParticle(*particle, dt);
        if (prePost) affector->postUpdate(dt);
    }
};

}  // namespace engine
