#pragma once

#include "math/Quaternion.h"
#include "math/Vec2.h"
#include "math/Vec3.h"
#include "math/Vec4.h"

namespace engine {

/// What it takes to draw a particle.
struct Particle3D {
    Vec4 color = Vec4::ONE;
    Quaternion orientation;
    /// In the world.
    Vec3 position;
    float width = 1;
    float height = 1;
    float depth = 1;
    /// The lower left and the upper right corner of its part of the texture.
    Vec2 lbUV;
    Vec2 rtUV{1, 1};

    Vec3 getSize() const { return {width, height, depth}; }
};

}  // namespace engine
