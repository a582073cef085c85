#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// Particles begin anywhere in a box around the emitter.
class PSBoxEmitter : public PSEmitter {
public:
    float width = 100;
    float height = 100;
    float depth = 100;

protected:
    void initParticlePosition(PSParticle3D& particle) override {
        place(particle, toWorld(scaled(ps::randomVector(), Vec3(width, height, depth) / 2)));
    }
};

}  // namespace engine
