#pragma once

#include "math/Vec3.h"

namespace engine {

enum class PointSide { IN_PLANE = 0, FRONT_PLANE = 1, BEHIND_PLANE = 2 };

/// The points p with normal * p = dist.
class Plane {
public:
    Plane() = default;
    Plane(const Vec3& p1, const Vec3& p2, const Vec3& p3) { initPlane(p1, p2, p3); }
    Plane(const Vec3& normal, float dist) { initPlane(normal, dist); }
    Plane(const Vec3& normal, const Vec3& point) { initPlane(normal, point); }

    /// Seen from the front, the three points go counter-clockwise.
    void initPlane(const Vec3& p1, const Vec3& p2, const Vec3& p3);
    void initPlane(const Vec3& normal, float dist);
    void initPlane(const Vec3& normal, const Vec3& point);

    const Vec3& getNormal() const { return _normal; }
    float getDist() const { return _dist; }

    /// Negative behind the plane.
    float dist2Plane(const Vec3& point) const { return _normal.dot(point) - _dist; }
    PointSide getSide(const Vec3& point) const;

private:
    Vec3 _normal{0, 0, 1};
    float _dist = 0;
};

}  // namespace engine
