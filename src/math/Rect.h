#pragma once

#include "math/Size.h"
#include "math/Vec2.h"

namespace engine {

/// A rectangle by its bottom left corner and its size, in points. The size is taken to be positive, except where
/// said otherwise.
class Rect {
public:
    Vec2 origin;
    Size size;

    static const Rect ZERO;

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}
    constexpr Rect(const Vec2& origin, const Size& size) : origin(origin), size(size) {}
    constexpr void setRect(float x, float y, float width, float height) { *this = {x, y, width, height}; }

    constexpr float getMinX() const { return origin.x; }
    constexpr float getMidX() const { return origin.x + size.width * 0.5f; }
    constexpr float getMaxX() const { return origin.x + size.width; }
    constexpr float getMinY() const { return origin.y; }
    constexpr float getMidY() const { return origin.y + size.height * 0.5f; }
    constexpr float getMaxY() const { return origin.y + size.height; }

    /// Equal up to rounding.
    bool equals(const Rect& other) const;
    /// The edges belong to the rectangle.
    bool containsPoint(const Vec2& point) const;
    /// Rectangles that touch, or nearly do, intersect.
    bool intersectsRect(const Rect& other) const;
    bool intersectsCircle(const Vec2& center, float radius) const;
    /// What both have in common, or the zero rectangle.
    Rect intersection(const Rect& other) const;
    /// Grows to hold the other one too.
    void merge(const Rect& other);
    /// The smallest rectangle that holds both, whose sizes may be negative.
    Rect unionWithRect(const Rect& other) const;
};

inline constexpr Rect Rect::ZERO;

}  // namespace engine
