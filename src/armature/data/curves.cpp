#include "armature/data/curves.h"

#include <cmath>

#include "sprites/Sprite.h"

namespace engine::armature {

bool isSpriteContainPoint(Sprite* sprite, const Vec2& point, Vec2& localPoint) {
    constexpr int ready = 2;
    if (sprite->getResState() != ready) return false;
    localPoint = sprite->convertToNodeSpace(point);
    const Size size = sprite->getContentSize();
    return Rect(0, 0, size.width, size.height).containsPoint(localPoint);
}

bool isSpriteContainPoint(Sprite* sprite, const Vec2& point) {
    Vec2 localPoint;
    return isSpriteContainPoint(sprite, point, localPoint);
}

Vec2 bezierTo(const Vec2& from, const Vec2& control, const Vec2& to, float t) {
    const float rest = 1 - t;
    return from * (rest * rest) + control * (2 * t * rest) + to * (t * t);
}

Vec2 bezierTo(const Vec2& from, const Vec2& control1, const Vec2& control2, const Vec2& to, float t) {
    return bezierTo(from, control1, control2, t) * (1 - t) + bezierTo(control1, control2, to, t) * t;
}

Vec2 circleTo(const Vec2& center, float t, float radius, float startAngle, float sweep) {
    const float angle = t * sweep + startAngle;
    return center + Vec2(std::cos(angle), std::sin(angle)) * radius;
}

}  // namespace engine::armature
