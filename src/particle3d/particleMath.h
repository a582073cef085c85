#pragma once

#include <cmath>
#include <numbers>

#include "math/Quaternion.h"
#include "math/Vec3.h"
#include "math/cross.h"
#include "math/scaled.h"

namespace engine::ps {

inline constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

/// From 0 up to, not including, 1.
float randomUnit();
inline float randomSigned() {
    return 2 * randomUnit() - 1;
}
inline float randomBetween(float from, float to) {
    return from + (to - from) * randomUnit();
}
/// Both ends can come out.
uint16_t randomIndex(uint16_t first, uint16_t last);
/// Each component from -1 to 1.
inline Vec3 randomVector() {
    return {randomSigned(), randomSigned(), randomSigned()};
}

/// What sizes are scaled by: a mirrored system has a scale below zero.
inline Vec3 magnitudesOf(const Vec3& scale) {
    return Vec3::map([](float factor) { return std::abs(factor); }, scale);
}

inline Vec3 rotated(const Vec3& vector, const Quaternion& rotation) {
    const Vec3 axis(rotation.x, rotation.y, rotation.z);
    const Vec3 side = cross(axis, vector) * 2;
    return vector + side * rotation.w + cross(axis, side);
}

/// The right one acts first.
inline Quaternion product(Quaternion left, const Quaternion& right) {
    left.multiply(right);
    return left;
}

/// What distances without a direction are scaled by. Scripts are tuned to this third, which is a little short.
inline float meanOf(const Vec3& scale) {
    return magnitudesOf(scale).sum() * 0.3333f;
}

/// Adds to a count, and tells whether that went past the period, which is then taken off.
inline bool tick(float& count, float amount, float period) {
    count += amount;
    const bool past = count > period;
    if (past) count -= period;
    return past;
}

/// Of unit length.
Vec3 perpendicular(const Vec3& vector);
/// The vector turned by the angle, in radians, towards a random side. `up` is at right angles to it, or zero.
Vec3 randomDeviant(const Vec3& vector, const Vec3& up, float angle);
/// The shortest turn from the y axis to the direction.
Quaternion turnFromUp(const Vec3& direction);
/// An axis without length counts as unscaled.
Quaternion rotationOf(const Mat4& transform);

}  // namespace engine::ps
