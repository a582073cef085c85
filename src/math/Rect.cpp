#include "math/Rect.h"

#include <algorithm>

namespace engine {

bool Rect::equals(const Rect& other) const {
    return origin.equals(other.origin) && size.equals(other.size);
}

bool Rect::containsPoint(const Vec2& point) const {
    return getMinX() <= point.x && point.x <= getMaxX() && getMinY() <= point.y && point.y <= getMaxY();
}

bool Rect::intersectsRect(const Rect& other) const {
    constexpr float tolerance = 1e-4f;
    return !(other.getMinX() > getMaxX() + tolerance || getMinX() > other.getMaxX() + tolerance ||
             other.getMinY() > getMaxY() + tolerance || getMinY() > other.getMaxY() + tolerance);
}

bool Rect::intersectsCircle(const Vec2& center, float radius) const {
    const float halfWidth = size.width * 0.5f, halfHeight = size.height * 0.5f;
    if (std::abs(center.x - (origin.x + halfWidth)) > halfWidth + radius) return false;
    if (std::abs(center.y - (origin.y + halfHeight)) > halfHeight + radius) return false;

    const float fromMiddleX = std::abs(center.x - origin.x - halfWidth);
    const float fromMiddleY = std::abs(center.y - origin.y - halfHeight);
    if (halfWidth >= fromMiddleX || halfHeight >= fromMiddleY) return true;
    const Vec2 fromCorner(fromMiddleX - halfWidth, fromMiddleY - halfHeight);
    return radius * radius >= fromCorner.lengthSquared();
}

Rect Rect::intersection(const Rect& other) const {
    const float left = std::max(getMinX(), other.getMinX()), right = std::min(getMaxX(), other.getMaxX());
    const float bottom = std::max(getMinY(), other.getMinY()), top = std::min(getMaxY(), other.getMaxY());
    if (right <= left || top <= bottom) return ZERO;
    return {left, bottom, right - left, top - bottom};
}

void Rect::merge(const Rect& other) {
    const float left = std::min(getMinX(), other.getMinX()), right = std::max(getMaxX(), other.getMaxX());
    const float bottom = std::min(getMinY(), other.getMinY()), top = std::max(getMaxY(), other.getMaxY());
    *this = {left, bottom, right - left, top - bottom};
}

Rect Rect::unionWithRect(const Rect& other) const {
    const auto [left, right] = std::minmax({getMinX(), getMaxX(), other.getMinX(), other.getMaxX()});
    const auto [bottom, top] = std::minmax({getMinY(), getMaxY(), other.getMinY(), other.getMaxY()});
    return {left, bottom, right - left, top - bottom};
}

}  // namespace engine
