#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Points each particle at the one before it, for billboards of the type "oriented_shape".
class PSAlignAffector : public PSAffector {
public:
    /// And makes it as high as the way there is long.
    bool resize = false;

    void affectParticle(PSParticle3D& particle, float) override {
        const Vec3 way = _previousParticle ? _previousParticle->position - particle.position : Vec3::ZERO;
        if (resize) particle.setOwnDimensions({0, way.length(), 0});
        const Vec3 heading = way.getNormalized();
        particle.orientation.set(heading.x, heading.y, heading.z, particle.orientation.w);
        // A handler may bring a particle of another technique, which can be gone by the next time.
        _previousParticle = particle.parentEmitter->technique == technique ? &particle : nullptr;
    }

protected:
    void onFirstParticle(PSParticle3D& particle) override { _previousParticle = &particle; }

private:
    const PSParticle3D* _previousParticle = nullptr;
};

}  // namespace engine
