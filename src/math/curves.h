#pragma once

#include <vector>

#include "math/Vec2.h"

namespace engine {

class PointArray;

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

/// The tension of Catmull-Rom curves.
inline constexpr float catmullRomTension = 0.5f;

}  // namespace engine
