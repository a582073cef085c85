#pragma once

#include <string>

#include "sprites/effects/ShaderSprite.h"

namespace engine::extension {

/// One piece of a sliced sprite. It keeps half a texel from its edges, so that it takes nothing from its neighbours in
/// the sheet however far it is stretched.
class ScaleSpriteUnit : public ShaderSprite {
public:
    static ScaleSpriteUnit* createWithFile(const std::string& file, bool async);
    static ScaleSpriteUnit* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated);
    static ScaleSpriteUnit* createWithSpriteFrame(SpriteFrame* frame);
    static ScaleSpriteUnit* createWithSpriteFrameName(const std::string& name);

    /// Once it is loaded: along which axes it will be tiled rather than stretched.
    void prepare(bool tiledX, bool tiledY);
    /// As it was when it was prepared.
    const Size& getNaturalSize() const { return _naturalSize; }
    /// In the space of the sliced sprite.
    void fill(const Rect& place);

private:
    ScaleSpriteUnit() { _fixStrechTexel = true; }

    Size _naturalSize;
    bool _tiledX = false;
    bool _tiledY = false;
};

}  // namespace engine::extension
