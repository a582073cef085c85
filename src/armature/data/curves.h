#pragma once

#include "math/Vec2.h"

namespace engine {
class Sprite;
}

namespace engine::armature {

/// False, and `localPoint` unchanged, while the sprite's picture isn't there. Edges count as inside.
bool isSpriteContainPoint(Sprite* sprite, const Vec2& point, Vec2& localPoint);
bool isSpriteContainPoint(Sprite* sprite, const Vec2& point);

Vec2 bezierTo(const Vec2& from, const Vec2& control, const Vec2& to, float t);
Vec2 bezierTo(const Vec2& from, const Vec2& control1, const Vec2& control2, const Vec2& to, float t);
/// The point at the share `t` of an arc. Angles are radians.
Vec2 circleTo(const Vec2& center, float t, float radius, float startAngle, float sweep);

}  // namespace engine::armature
