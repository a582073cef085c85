#pragma once

#include "math/Vec2.h"

namespace engine {
class Sprite;
}

namespace engine::armature {

/// False, and `localPoint` unchanged, while the sprite's picture isn't there. Edges count as inside.
bool isSpriteContainPoint(Sprite* sprite, const Vec2& point, Vec2& localPoint);
bool isSpriteContainPoint(Sprite* sprite, const Vec2& point);

}  // namespace engine::armature
