#pragma once

#include "math/Vec2.h"

namespace engine {

/// A width and a height, in points.
class Size {
public:
    float width = 0;
    float height = 0;

    static const Size ZERO;

    constexpr Size() = default;
    constexpr Size(float width, float height) : width(width), height(height) {}
    constexpr Size(const Vec2& extent) : width(extent.x), height(extent.y) {}
    constexpr void setSize(float newWidth, float newHeight) { *this = {newWidth, newHeight}; }

    constexpr Size operator+(const Size& other) const { return {width + other.width, height + other.height}; }
    constexpr Size operator-(const Size& other) const { return {width - other.width, height - other.height}; }
    constexpr Size operator*(float factor) const { return {width * factor, height * factor}; }
    constexpr Size operator/(float divisor) const { return {width / divisor, height / divisor}; }

    /// Equal up to rounding.
    bool equals(const Size& other) const;
};

inline constexpr Size Size::ZERO;

}  // namespace engine
