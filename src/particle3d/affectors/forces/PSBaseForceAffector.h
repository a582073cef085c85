#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// A push in one direction of the world.
class PSBaseForceAffector : public PSAffector {
public:
    /// The average of force and velocity is taken in every step, however long that is.
    enum ForceApplication { FA_AVERAGE, FA_ADD };
    friend PSWords wordsOf(ForceApplication) { return {"average", "add"}; }

    Vec3 forceVector;
    ForceApplication forceApplication = FA_ADD;

protected:
    void push(PSParticle3D& particle, float factor) const {
        Vec3& direction = particle.direction;
        direction = forceApplication == FA_ADD ? direction + _scaledVector * factor : (direction + forceVector) * 0.5f;
    }

    /// What this step adds.
    Vec3 _scaledVector;
};

}  // namespace engine
