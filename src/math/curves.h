#pragma once

#include <vector>

#include "math/Vec2.h"

namespace engine {

class PointArray;
class Vec3;

// The point of a curve at `t`, which runs from 0 to 1. Bezier curves go through numbers as well as through points.

template <typename T>
T bezierTo(const T& from, const T& control, const T& to, float t) {
    const float rest = 1 - t;
    return from * (rest * rest) + control * (2 * rest * t) + to * (t * t);
}

template <typename T>
T bezierTo(const T& from, const T& control1, const T& control2, const T& to, float t) {
    const float rest = 1 - t;
    return from * (rest * rest * rest) + control1 * (3 * rest * rest * t) + control2 * (3 * rest * t * t) +
           to * (t * t * t);
}

/// On an arc. Angles are radians.
Vec2 circleTo(const Vec2& center, float t, float radius, float startAngle, float sweep);

// Points along curves, for drawing them as straight segments: one more than there are segments. Without segments there
// are no points, and more than `mostCurveSegments` are never made.

inline constexpr unsigned mostCurveSegments = 4096;

/// From the angle, in radians, counter-clockwise; the last point is the first one again.
std::vector<Vec2> circlePoints(const Vec2& center, float radius, float angle, unsigned segments, float scaleX = 1,
                               float scaleY = 1);
std::vector<Vec2> quadraticBezierPoints(const Vec2& origin, const Vec2& control, const Vec2& destination,
                                        unsigned segments);
std::vector<Vec2> cubicBezierPoints(const Vec2& origin, const Vec2& control1, const Vec2& control2,
                                    const Vec2& destination, unsigned segments);
std::vector<Vec2> cardinalSplinePoints(const PointArray& points, float tension, unsigned segments);

/// A point between `p1`, where `t` is 0, and `p2`, where it is 1. Tension 1 makes the way straight.
Vec2 ccCardinalSplineAt(const Vec2& p0, const Vec2& p1, const Vec2& p2, const Vec2& p3, float tension, float t);
Vec3 ccCardinalSplineAt(const Vec3& p0, const Vec3& p1, const Vec3& p2, const Vec3& p3, float tension, float t);

/// The tension of Catmull-Rom curves.
inline constexpr float catmullRomTension = 0.5f;

}  // namespace engine
