#include "armature/displays/isSpriteContainPoint.h"

#include "sprites/Sprite.h"

namespace engine::armature {

bool isSpriteContainPoint(Sprite* sprite, const Vec2& point, Vec2& localPoint) {
    if (sprite->getResState() != RES_READY) return false;
    localPoint = sprite->convertToNodeSpace(point);
    const Size size = sprite->getContentSize();
    return Rect(0, 0, size.width, size.height).containsPoint(localPoint);
}

bool isSpriteContainPoint(Sprite* sprite, const Vec2& point) {
    Vec2 localPoint;
    return isSpriteContainPoint(sprite, point, localPoint);
}

}  // namespace engine::armature
