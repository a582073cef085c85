#pragma once

#include "particle3d/affectors/forces/PSBaseForceAffector.h"

namespace engine {

/// A steady force: weight, or wind.
class PSLinearForceAffector : public PSBaseForceAffector {
public:
    void preUpdate(float dt) override { _scaledVector = forceVector * dt; }
    void affectParticle(PSParticle3D& particle, float) override { push(particle, specialisationFactor(particle)); }
};

}  // namespace engine
