#include "math/AABB.h"

#include <algorithm>

#include "math/Mat4.h"

namespace engine {

static Vec3 lower(const Vec3& a, const Vec3& b) {
    return Vec3::map([](float x, float y) { return std::min(x, y); }, a, b);
}

static Vec3 upper(const Vec3& a, const Vec3& b) {
    return Vec3::map([](float x, float y) { return std::max(x, y); }, a, b);
}

void AABB::getCorners(Vec3* corners) const {
    corners[0] = {min.x, max.y, max.z};
    corners[1] = {min.x, min.y, max.z};
    corners[2] = {max.x, min.y, max.z};
    corners[3] = {max.x, max.y, max.z};
    corners[4] = {max.x, max.y, min.z};
    corners[5] = {max.x, min.y, min.z};
    corners[6] = {min.x, min.y, min.z};
    corners[7] = {min.x, max.y, min.z};
}

bool AABB::intersects(const AABB& box) const {
    const auto meets = [](float min, float max, float otherMin, float otherMax) {
        return (otherMin <= min && min <= otherMax) || (min <= otherMin && otherMin <= max);
    };
    return meets(min.x, max.x, box.min.x, box.max.x) && meets(min.y, max.y, box.min.y, box.max.y) &&
           meets(min.z, max.z, box.min.z, box.max.z);
}

bool AABB::containPoint(const Vec3& point) const {
    return min.x <= point.x && point.x <= max.x && min.y <= point.y && point.y <= max.y && min.z <= point.z &&
           point.z <= max.z;
}

void AABB::merge(const AABB& box) {
    min = lower(min, box.min);
    max = upper(max, box.max);
}

void AABB::updateMinMax(const Vec3* points, int count) {
    for (int i = 0; i < count; ++i) {
        min = lower(min, points[i]);
        max = upper(max, points[i]);
    }
}

void AABB::transform(const Mat4& matrix) {
    Vec3 corners[8];
    getCorners(corners);
    for (Vec3& corner : corners) matrix.transformPoint(&corner);
    reset();
    updateMinMax(corners, 8);
}

}  // namespace engine
