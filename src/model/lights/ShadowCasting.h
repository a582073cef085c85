#pragma once

#include <cfloat>

namespace engine {

/// Where a model's planar shadow lies.
struct ShadowCasting {
    /// In place of a height: the scene's ground.
    static constexpr float NO_HEIGHT = FLT_MIN;

    float offsetX = 0;
    float offsetZ = 0;
    float groundHeight = NO_HEIGHT;
};

}  // namespace engine
