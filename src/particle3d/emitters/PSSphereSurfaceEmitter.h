#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// Particles begin on a sphere around the emitter.
class PSSphereSurfaceEmitter : public PSEmitter {
public:
    float radius = 10;

protected:
    void initParticlePosition(PSParticle3D& particle) override {
        _outwards = ps::randomVector().getNormalized();
        place(particle, toWorld(_outwards * radius));
    }
    Vec3 initParticleDirection(PSParticle3D& particle) override {
        return autoDirection ? spread(_outwards) : PSEmitter::initParticleDirection(particle);
    }

private:
    Vec3 _outwards;
};

}  // namespace engine
