#pragma once

#include "math/AABB.h"

namespace engine {

/// A box with axes of its own.
class OBB {
public:
    Vec3 center;
    // Of unit length.
    Vec3 xAxis{1, 0, 0};
    Vec3 yAxis{0, 1, 0};
    Vec3 zAxis{0, 0, 1};
    // The axes times the extents.
    Vec3 extentX;
    Vec3 extentY;
    Vec3 extentZ;
    /// Half the size along each axis.
    Vec3 extents;

    OBB() = default;
    explicit OBB(const AABB& box);

    /// To be called after a change of axes or extents.
    void computeExtAxis();
};

}  // namespace engine
