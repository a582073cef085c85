#pragma once

#include "math/Vec3.h"

namespace engine {

/// The plane that shadows are made for: it lies across one of the axes.
struct Ground {
    int axis = 1;
    float height = 0;

    bool operator==(const Ground&) const = default;

    static Vec3 unitOf(int axis) { return {axis == 0 ? 1.0f : 0, axis == 1 ? 1.0f : 0, axis == 2 ? 1.0f : 0}; }
    Vec3 getNormal() const { return unitOf(axis); }
    float getHeightOf(const Vec3& point) const { return point.dot(getNormal()) - height; }
    /// The point of the plane straight below or above.
    Vec3 drop(const Vec3& point) const { return point - getNormal() * getHeightOf(point); }
};

}  // namespace engine
