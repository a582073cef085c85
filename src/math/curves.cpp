#include "math/curves.h"

#include <algorithm>
#include <cmath>

#include "math/PointArray.h"
#include "math/Vec3.h"

namespace engine {

/// The function gives the point for each part of the way, from 0 to 1.
template <typename Function>
static std::vector<Vec2> pointsAlong(unsigned segments, Function pointAt) {
    std::vector<Vec2> points;
    segments = std::min(segments, mostCurveSegments);
    if (segments == 0) return points;
    points.reserve(segments + 2);  // Who draws a circle may add its centre.
    for (unsigned i = 0; i <= segments; ++i) {
        points.push_back(pointAt(static_cast<float>(i) / static_cast<float>(segments)));
    }
    return points;
}

Vec2 circleTo(const Vec2& center, float t, float radius, float startAngle, float sweep) {
    const float angle = t * sweep + startAngle;
    return center + Vec2(std::cos(angle), std::sin(angle)) * radius;
}

std::vector<Vec2> circlePoints(const Vec2& center, float radius, float angle, unsigned segments, float scaleX,
                               float scaleY) {
    constexpr float fullTurn = 6.2831855f;
    return pointsAlong(segments, [&](float t) {
        const Vec2 point = circleTo({}, t, radius, angle, fullTurn);
        return center + Vec2(point.x * scaleX, point.y * scaleY);
    });
}

std::vector<Vec2> quadraticBezierPoints(const Vec2& origin, const Vec2& control, const Vec2& destination,
                                        unsigned segments) {
    return pointsAlong(segments, [&](float t) { return bezierTo(origin, control, destination, t); });
}

std::vector<Vec2> cubicBezierPoints(const Vec2& origin, const Vec2& control1, const Vec2& control2,
                                    const Vec2& destination, unsigned segments) {
    return pointsAlong(segments, [&](float t) { return bezierTo(origin, control1, control2, destination, t); });
}

std::vector<Vec2> cardinalSplinePoints(const PointArray& points, float tension, unsigned segments) {
    const int count = points.count();
    if (count == 0) return {};
    return pointsAlong(segments, [&](float t) {
        const float way = t * static_cast<float>(count);
        const int p = std::min(static_cast<int>(way), count - 1);
        return ccCardinalSplineAt(points.getControlPointAtIndex(p - 1), points.getControlPointAtIndex(p),
                                  points.getControlPointAtIndex(p + 1), points.getControlPointAtIndex(p + 2), tension,
                                  way - static_cast<float>(p));
    });
}

template <typename Point>
static Point splineAt(const Point& p0, const Point& p1, const Point& p2, const Point& p3, float tension, float t) {
    const float t2 = t * t, t3 = t2 * t;
    const float s = (1 - tension) * 0.5f;
    return p0 * (s * (-t3 + 2 * t2 - t)) + p1 * (s * (-t3 + t2) + (2 * t3 - 3 * t2 + 1)) +
           p2 * (s * (t3 - 2 * t2 + t) + (-2 * t3 + 3 * t2)) + p3 * (s * (t3 - t2));
}

Vec2 ccCardinalSplineAt(const Vec2& p0, const Vec2& p1, const Vec2& p2, const Vec2& p3, float tension, float t) {
    return splineAt(p0, p1, p2, p3, tension, t);
}

Vec3 ccCardinalSplineAt(const Vec3& p0, const Vec3& p1, const Vec3& p2, const Vec3& p3, float tension, float t) {
    return splineAt(p0, p1, p2, p3, tension, t);
}

}  // namespace engine
