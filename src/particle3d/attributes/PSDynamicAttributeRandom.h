#pragma once

#include "particle3d/particleMath.h"

namespace engine {

/// Another value each time.
struct PSDynamicAttributeRandom {
    float min = 0;
    float max = 0;

    float getValue(float) const { return ps::randomBetween(min, max); }
};

}  // namespace engine
