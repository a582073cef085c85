#include "sprites/sliced/ScaleSpriteUnit.h"

#include "base/autoreleased.h"

namespace engine::extension {

ScaleSpriteUnit* ScaleSpriteUnit::createWithFile(const std::string& file, bool async) {
    return autoreleased(new ScaleSpriteUnit, [&](Sprite& piece) {
        piece.setAsyncCallback(async, nullptr);
        return piece.initWithFile(file);
    });
}
ScaleSpriteUnit* ScaleSpriteUnit::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    return autoreleased(new ScaleSpriteUnit,
                        [&](Sprite& piece) { return piece.initWithTexture(texture, rect, rotated); });
}
ScaleSpriteUnit* ScaleSpriteUnit::createWithSpriteFrame(SpriteFrame* frame) {
    return autoreleased(new ScaleSpriteUnit, [&](Sprite& piece) { return piece.initWithSpriteFrame(frame); });
}
ScaleSpriteUnit* ScaleSpriteUnit::createWithSpriteFrameName(const std::string& name) {
    return autoreleased(new ScaleSpriteUnit, [&](Sprite& piece) { return piece.initWithSpriteFrameName(name); });
}

void ScaleSpriteUnit::prepare(bool tiledX, bool tiledY) {
    _naturalSize = _contentSize;
    _tiledX = tiledX;
    _tiledY = tiledY;
    setAnchorPoint({0, 0});
    if (tiledX || tiledY) repeatAlways(!tiledY ? REPEAT_X : !tiledX ? REPEAT_Y : REPEAT_BOTH);
}

void ScaleSpriteUnit::fill(const Rect& place) {
    const auto factor = [](float length, float natural) { return natural > 0 ? length / natural : 1; };
    setPosition(place.origin);
    setScale(_tiledX ? 1 : factor(place.size.width, _naturalSize.width),
             _tiledY ? 1 : factor(place.size.height, _naturalSize.height));
    if (!_tiledX && !_tiledY) return;

    Rect rect = _rect;
    Size untrimmed = _naturalSize;
    // Tiles lie close together, whatever was trimmed from them.
    if (_tiledX) {
        rect.size.width = untrimmed.width = place.size.width;
        _unflippedOffsetFromCenter.x = 0;
    }
    if (_tiledY) {
        rect.size.height = untrimmed.height = place.size.height;
        _unflippedOffsetFromCenter.y = 0;
    }
    setTextureRect(rect, _rectRotated, untrimmed, _halfTexCoords);
}

}  // namespace engine::extension
