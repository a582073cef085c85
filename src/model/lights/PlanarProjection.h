#pragma once

#include <optional>

#include "math/Mat4.h"
#include "math/Vec4.h"
#include "model/lights/ShadowCasting.h"

namespace engine {

/// How a caster is pressed flat onto the ground, along the light.
struct PlanarProjection {
    /// Nothing while there are no planar shadows, or the light never meets the ground.
    static std::optional<PlanarProjection> of(const ShadowCasting& casting);

    Mat4 toGround;
    /// Times a point of the world: how far the light goes on from there to the ground.
    Vec4 wayToGround;
};

}  // namespace engine
