#pragma once

#include "math/Vec3.h"
#include "math/Vec3D.h"

namespace engine {

class AABB;
class Mat4;
class OBB;
class Plane;

/// A ray for hit tests, in single and in double precision. Tests that return a distance count it in raw directions:
/// when the direction is end - start, that is the part of the way. They return NO_HIT for a miss.
class Ray {
public:
    static constexpr float NO_HIT = 1e30f;

    Vec3 origin;
    /// Of unit length.
    Vec3 direction{0, 0, 1};
    /// As it was given.
    Vec3 rawDirection{0, 0, 1};
    Vec3D originD;
    Vec3D directionD;
    Vec3D rawDirectionD;

    Ray() = default;
    Ray(const Vec3& origin, const Vec3& direction) { set(origin, direction); }
    /// Fills the double-precision half only; the other one is all zero.
    Ray(const Vec3D& origin, const Vec3D& direction);
    /// A copy has the unit direction as its raw one, and no double-precision half.
    Ray(const Ray& other) { set(other.origin, other.direction); }
    Ray& operator=(const Ray& other) = default;
    void set(const Vec3& origin, const Vec3& direction);

    /// Writes the distance along the unit direction, if wanted. A ray that starts inside hits without a distance.
    bool intersects(const AABB& box, float* distance = nullptr) const;
    bool intersects(const OBB& box, float* distance = nullptr) const;
    /// Where the ray meets the plane; its origin when they are parallel.
    Vec3 intersects(const Plane& plane) const;
    /// The signed distance along the unit direction; 0 when they are parallel.
    float dist(const Plane& plane) const;

    /// Only the faces that the ray enters by count, so one that starts inside misses.
    float intersectsAABB(const AABB& box, Vec3* hitPoint, float maxDistance) const;
    /// A quad is the parallelogram with the corners A, B and C, whose diagonal is AC.
    float intersectsTriangle(const Vec3& A, const Vec3& B, const Vec3& C, Vec3* hitPoint, bool quad = false) const;
    /// The same from the double-precision half.
    float intersectsTriangleD(const Vec3& A, const Vec3& B, const Vec3& C, Vec3* hitPoint, bool quad = false) const;

    void transform(const Mat4& matrix);
};

}  // namespace engine
