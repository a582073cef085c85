#pragma once

#include <cmath>

#include "math/Vec2.h"
#include "math/angles.h"

// The plane of skeletons: y counts upwards, angles are degrees and count counter-clockwise.

namespace engine::spine {

inline Vec2 direction(float angle) {
    return {std::cos(angle * radiansPerDegree), std::sin(angle * radiansPerDegree)};
}
inline float angleOf(const Vec2& vector) {
    return std::atan2(vector.y, vector.x) * degreesPerRadian;
}
inline float lengthOf(const Vec2& vector) {
    return std::sqrt(vector.x * vector.x + vector.y * vector.y);
}
inline Vec2 turned(const Vec2& vector, float angle) {
    const Vec2 to = direction(angle);
    return {to.x * vector.x - to.y * vector.y, to.y * vector.x + to.x * vector.y};
}
/// The same turn, from -180 to 180.
inline float shorterWay(float angle) {
    return std::fabs(angle) <= 180 ? angle : std::remainder(angle, 360.0f);
}

/// Where a bone's two axes and its origin lie in another space.
struct BoneTransform {
    Vec2 xAxis{1, 0};
    Vec2 yAxis{0, 1};
    Vec2 origin;

    Vec2 vectorOut(const Vec2& vector) const {
        return {xAxis.x * vector.x + yAxis.x * vector.y, xAxis.y * vector.x + yAxis.y * vector.y};
    }
    Vec2 pointOut(const Vec2& point) const { return vectorOut(point) + origin; }

    float determinant() const { return xAxis.x * yAxis.y - yAxis.x * xAxis.y; }
    /// A flat one has no way back into its space.
    bool isFlat() const { return !(std::fabs(determinant()) > 1e-12f); }
    Vec2 vectorIn(const Vec2& vector) const {
        return Vec2(yAxis.y * vector.x - yAxis.x * vector.y, xAxis.x * vector.y - xAxis.y * vector.x) *
               (1 / determinant());
    }

    void turn(float angle) {
        xAxis = turned(xAxis, angle);
        yAxis = turned(yAxis, angle);
    }
};

}  // namespace engine::spine
