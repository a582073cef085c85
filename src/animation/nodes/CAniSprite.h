#pragma once

#include "sprites/Sprite.h"

namespace engine::extension {

/// A sprite that can be up to twice as bright as its picture, or add its light to what lies behind it. Both lie in its
/// vertex colours, so all such sprites of a texture are drawn together; program and blending can't be changed.
class CAniSprite : public Sprite {
public:
    static CAniSprite* create();
    static CAniSprite* createWithTexture(Texture2D* texture, const Rect& rect, bool rotated = false);
    static CAniSprite* createWithSpriteFrame(SpriteFrame* frame);

    /// From -1, black, to 1, twice as bright.
    void setBrightness(float brightness);
    void setAdditive(bool additive);

    void setBlendFunc(const BlendFunc&) override {}
    void setGLProgramState(GLProgramState*) override;
    void updateColor() override;

protected:
    void updateBlendFunc() override { setOpacityModifyRGB(true); }

private:
    float _brightness = 0;
    bool _additive = false;
};

}  // namespace engine::extension
