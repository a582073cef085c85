#include "particle3d/particleMath.h"

#include "math/Mat4.h"
#include "math/RandomHelper.h"

namespace engine::ps {

float randomUnit() {
    // No more bits than a float holds, or the largest numbers would be rounded up to 1.
    return static_cast<float>(RandomHelper::getEngine()() >> 8) * 0x1p-24f;
}

uint16_t randomIndex(uint16_t first, uint16_t last) {
    return static_cast<uint16_t>(first + randomUnit() * (last + 0.999 - first));
}

Vec3 perpendicular(const Vec3& vector) {
    const Vec3 side = cross(vector, {1, 0, 0});
    return (side.lengthSquared() < 1e-12f ? cross(vector, {0, 1, 0}) : side).getNormalized();
}

Vec3 randomDeviant(const Vec3& vector, const Vec3& up, float angle) {
    if (angle == 0) return vector;
    const Vec3 axis = rotated(up == Vec3::ZERO ? perpendicular(vector) : up, {vector, fullTurn * randomUnit()});
    return rotated(vector, {axis, angle});
}

Quaternion turnFromUp(const Vec3& direction) {
    const Vec3 unit = direction.getNormalized();
    if (unit.y < -0.999999f) return {Vec3(1, 0, 0), fullTurn / 2};
    const Vec3 axis = cross({0, 1, 0}, unit);
    return Quaternion(axis.x, axis.y, axis.z, 1 + unit.y).getNormalized();
}

Quaternion rotationOf(const Mat4& transform) {
    Quaternion rotation;
    if (transform.getRotation(&rotation)) return rotation;

    const auto axisOf = [&](int column) { return Vec3(transform.m + column % 3 * 4); };
    Mat4 mended = transform;
    for (int column = 0; column < 3; ++column) {
        if (axisOf(column).length() >= MATH_TOLERANCE) continue;
        const Vec3 axis = cross(axisOf(column + 1), axisOf(column + 2));
        mended.setColumn(column, axis.x, axis.y, axis.z, 0);
    }
    // With two axes gone no direction is left to tell, and it stays unturned.
    mended.getRotation(&rotation);
    return rotation;
}

}  // namespace engine::ps
