#pragma once

#include "math/Vec3.h"

namespace engine {

class Mat4;

/// A box along the axes. An empty one has its minimum above its maximum.
class AABB {
public:
    Vec3 min{99999, 99999, 99999};
    Vec3 max{-99999, -99999, -99999};

    AABB() = default;
    AABB(const Vec3& min, const Vec3& max) : min(min), max(max) {}
    void set(const Vec3& newMin, const Vec3& newMax) { *this = {newMin, newMax}; }
    void reset() { *this = AABB(); }
    bool isEmpty() const { return min.x > max.x || min.y > max.y || min.z > max.z; }

    Vec3 getCenter() const { return (min + max) * 0.5f; }
    /// Fills eight points: the face towards positive z from its top left corner counter-clockwise, then the face
    /// behind from its top right corner, seen from the front, clockwise.
    void getCorners(Vec3* corners) const;

    /// Boxes that touch intersect.
    bool intersects(const AABB& box) const;
    /// The faces belong to the box.
    bool containPoint(const Vec3& point) const;

    /// Grows to hold the other box too.
    void merge(const AABB& box);
    /// Grows to hold the points.
    void updateMinMax(const Vec3* points, int count);
    /// Becomes the box around its transformed corners.
    void transform(const Mat4& matrix);
};

}  // namespace engine
