#include "math/Plane.h"

namespace engine {

void Plane::initPlane(const Vec3& p1, const Vec3& p2, const Vec3& p3) {
    Vec3 normal;
    Vec3::cross(p2 - p1, p3 - p2, &normal);
    initPlane(normal, p1);
}

void Plane::initPlane(const Vec3& normal, float dist) {
    const float factor = 1 / normal.length();
    _normal = normal * factor;
    _dist = dist * factor;
}

void Plane::initPlane(const Vec3& normal, const Vec3& point) {
    _normal = normal.getNormalized();
    _dist = _normal.dot(point);
}

PointSide Plane::getSide(const Vec3& point) const {
    const float distance = dist2Plane(point);
    if (distance > 0) return PointSide::FRONT_PLANE;
    return distance < 0 ? PointSide::BEHIND_PLANE : PointSide::IN_PLANE;
}

}  // namespace engine
