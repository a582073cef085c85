#pragma once

#include "effect/files/CGetInfo.h"
#include "math/AABB.h"

namespace engine {

/// Files give a box as its size and the negative of its lowest corner.
inline AABB readBox(CGetInfo& input) {
    const Vec3 size = input.wholeVector();
    const Vec3 lowest = -input.wholeVector();
    return {lowest, lowest + size};
}

}  // namespace engine
