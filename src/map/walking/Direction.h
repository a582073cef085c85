#pragma once

#include "math/Vec2.h"

namespace engine {

/// Where a walker faces, in two divisions of the circle. It has turned when either has changed.
struct Direction {
    /// 0 to 2 upwards, 3 left, 4 right, 5 to 7 downwards; each from left to right.
    int ofEight = -1;
    /// What scripts are told: 4 down, 12 left, 21 up, 29 right.
    int ofThirtyTwo = 31;

    bool operator==(const Direction&) const = default;
    static Direction of(const Vec2& movement);
};

}  // namespace engine
