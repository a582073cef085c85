#include "math/Ray.h"

#include "math/AABB.h"
#include "math/Mat4.h"
#include "math/OBB.h"
#include "math/Plane.h"
#include "math/Vec2.h"

namespace engine {

namespace {

/// A vector whose components are reached by the number of their axis.
struct Axes {
    float of[3];
    explicit Axes(const Vec3& v) : of{v.x, v.y, v.z} {}
    float operator[](int axis) const { return of[axis]; }
};

/// Whether a point in the triangle's plane lies in the triangle, or in the parallelogram it is half of.
bool isInside(const Vec3& point, const Vec3& A, const Vec3& B, const Vec3& C, const Vec3& normal, bool quad) {
    // The test runs in the plane of two axes: those that see most of the triangle.
    const float nx = std::abs(normal.x), ny = std::abs(normal.y), nz = std::abs(normal.z);
    const auto flat = [&](const Vec3& v) {
        if (nx >= ny && nx >= nz) return Vec2(v.y, v.z);
        return ny >= nz ? Vec2(v.z, v.x) : Vec2(v.x, v.y);
    };
    const Vec2 e = flat(B - C), f = flat(A - C), g = flat(point - C), k = flat(point - A);
    const float denominator = e.x * f.y - f.x * e.y;
    if (denominator == 0) return false;

    // The weights of the corners; at the corner itself its weight is 1 and the others are 0.
    const float a = (e.x * g.y - g.x * e.y) / denominator;
    const float b = (k.x * f.y - f.x * k.y) / denominator;
    const float c = 1 - a - b;
    if (!(a >= 0 && c >= 0)) return false;
    if (!quad) return b >= 0;
    return b > 0 || (b >= -1 && a < 1 && c < 1);
}

}  // namespace

Ray::Ray(const Vec3D& origin, const Vec3D& direction)
    : direction(), rawDirection(), originD(origin), directionD(direction.getNormalized()), rawDirectionD(direction) {}

void Ray::set(const Vec3& newOrigin, const Vec3& newDirection) {
    origin = newOrigin;
    direction = newDirection.getNormalized();
    rawDirection = newDirection;
}

bool Ray::intersects(const AABB& box, float* distance) const {
    const Axes from(origin), along(direction), min(box.min), max(box.max);
    const auto isWithin = [&](int axis) { return min[axis] < from[axis] && from[axis] < max[axis]; };
    if (isWithin(0) && isWithin(1) && isWithin(2)) return true;

    bool hit = false;
    float nearest = 0;
    for (int axis = 0; axis < 3; ++axis) {
        // Only the face that looks towards the ray can be entered, and only from outside.
        const bool forwards = along[axis] > 0, backwards = along[axis] < 0;
        if (!(forwards && from[axis] <= min[axis]) && !(backwards && from[axis] >= max[axis])) continue;

        const float t = ((forwards ? min[axis] : max[axis]) - from[axis]) / along[axis];
        const Axes point(origin + direction * t);
        const auto isOnFace = [&](int other) { return min[other] <= point[other] && point[other] <= max[other]; };
        if (!isOnFace((axis + 1) % 3) || !isOnFace((axis + 2) % 3)) continue;
        if (!hit || t < nearest) nearest = t;
        hit = true;
    }
    if (distance) *distance = nearest;
    return hit;
}

bool Ray::intersects(const OBB& box, float* distance) const {
    const Vec3 &x = box.xAxis, &y = box.yAxis, &z = box.zAxis, &center = box.center;
    const Mat4 toWorld(x.x, y.x, z.x, center.x,  //
                       x.y, y.y, z.y, center.y,  //
                       x.z, y.z, z.z, center.z,  //
                       0, 0, 0, 1);
    Ray local(origin, direction);
    local.transform(toWorld.getInversed());
    return local.intersects(AABB(-box.extents, box.extents), distance);
}

float Ray::dist(const Plane& plane) const {
    const float approach = plane.getNormal().dot(direction);
    return approach == 0 ? 0 : (plane.getDist() - plane.getNormal().dot(origin)) / approach;
}

Vec3 Ray::intersects(const Plane& plane) const {
    return origin + direction * dist(plane);
}

void Ray::transform(const Mat4& matrix) {
    matrix.transformPoint(&origin);
    matrix.transformVector(&direction);
    direction.normalize();
    matrix.transformVector(&rawDirection);
}

float Ray::intersectsAABB(const AABB& box, Vec3* hitPoint, float maxDistance) const {
    *hitPoint = Vec3::ZERO;
    const Axes from(origin), along(rawDirection), min(box.min), max(box.max);
    for (int axis = 0; axis < 3; ++axis) {
        if (along[axis] == 0) continue;
        const float t = ((along[axis] > 0 ? min[axis] : max[axis]) - from[axis]) / along[axis];
        if (!(t > 0)) continue;

        const Vec3 hit = origin + rawDirection * t;
        const Axes point(hit);
        const auto isOnFace = [&](int other) { return min[other] < point[other] && point[other] < max[other]; };
        if (!isOnFace((axis + 1) % 3) || !isOnFace((axis + 2) % 3)) continue;
        *hitPoint = hit;
        return t < maxDistance ? t : NO_HIT;
    }
    return NO_HIT;
}

float Ray::intersectsTriangle(const Vec3& A, const Vec3& B, const Vec3& C, Vec3* hitPoint, bool quad) const {
    *hitPoint = Vec3::ZERO;
    Vec3 normal;
    Vec3::cross(B - A, C - B, &normal);
    const float approach = normal.dot(rawDirection);
    const float away = normal.dot(A) - normal.dot(origin);
    const bool ahead = (approach < 0 && away < 0) || (approach > 0 && away > 0);
    if (!ahead) return NO_HIT;

    const float t = away / approach;
    *hitPoint = origin + rawDirection * t;
    return isInside(*hitPoint, A, B, C, normal, quad) ? t : NO_HIT;
}

float Ray::intersectsTriangleD(const Vec3& A, const Vec3& B, const Vec3& C, Vec3* hitPoint, bool quad) const {
    *hitPoint = Vec3::ZERO;
    Vec3 normal;
    Vec3::cross(B - A, C - B, &normal);
    const Vec3D normalD(normal.x, normal.y, normal.z);
    if (normalD.dot(rawDirectionD) == 0) return NO_HIT;

    const double away = normal.dot(A) - normalD.dot(originD);
    const Vec3D way = directionD * (away / normalD.dot(directionD));
    const double distance = way.length(), reach = rawDirectionD.length();
    if (distance > reach || rawDirectionD.dot(way) < 0) return NO_HIT;

    *hitPoint = Vec3(originD + way);
    return isInside(*hitPoint, A, B, C, normal, quad) ? static_cast<float>(distance / reach) : NO_HIT;
}

}  // namespace engine
