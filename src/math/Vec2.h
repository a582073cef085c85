#pragma once

#include "math/VectorArithmetic.h"

namespace engine {

/// A point or an offset in the plane.
class Vec2 : public VectorArithmetic<Vec2, float> {
public:
    float x = 0;
    float y = 0;

    static const Vec2 ZERO;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}
    explicit constexpr Vec2(const float* array) : x(array[0]), y(array[1]) {}
    using VectorArithmetic::set;
    constexpr void set(float newX, float newY) { *this = {newX, newY}; }
    constexpr void set(const float* array) { *this = Vec2(array); }
    constexpr bool operator==(const Vec2& v) const { return x == v.x && y == v.y; }

    /// Equal up to rounding; `==` compares exactly.
    bool equals(const Vec2& v) const;
    bool fuzzyEquals(const Vec2& v, float variance) const;

    /// Positive when `v` lies counter-clockwise of this vector.
    constexpr float cross(const Vec2& v) const { return x * v.y - y * v.x; }
    /// The unsigned angle in radians.
    static float angle(const Vec2& a, const Vec2& b);
    /// The signed angle in radians from this vector to `other`, counter-clockwise.
    float getAngle(const Vec2& other) const;

    /// Turns this point about another one, counter-clockwise, by an angle in radians.
    void rotate(const Vec2& point, float angle);
    Vec2 rotateByAngle(const Vec2& pivot, float angle) const;

    // Tests of the lines, or segments, AB and CD. A line whose two points are the same fails them all.

    /// The lines cross at A + S * (B - A) = C + T * (D - C). S and T may be null.
    static bool isLineIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, float* S = nullptr,
                                float* T = nullptr);
    /// The lines are parallel and not the same.
    static bool isLineParallel(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);
    /// The lines are the same.
    static bool isLineOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);
    /// The segments share the stretch from S to E. S and E may be null.
    static bool isSegmentOverlap(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D, Vec2* S = nullptr,
                                 Vec2* E = nullptr);
    static bool isSegmentIntersect(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);
    /// Where the lines cross, or the zero vector.
    static Vec2 getIntersectPoint(const Vec2& A, const Vec2& B, const Vec2& C, const Vec2& D);

    template <typename Function, typename... Vectors>
    static constexpr Vec2 map(Function function, const Vectors&... v) {
        return {function(v.x...), function(v.y...)};
    }
    constexpr float sum() const { return x + y; }
};

inline constexpr Vec2 Vec2::ZERO;

}  // namespace engine
