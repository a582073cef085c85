#pragma once

#include <array>

#include "drawing/Layer.h"
#include "renderer/commands/ColorQuadCommand.h"

namespace engine {

/// A rectangle of one colour.
class LayerColor : public Layer {
public:
    static LayerColor* create() { return create({0, 0, 0, 0}); }
    /// As large as the window.
    static LayerColor* create(const Color4B& color);
    static LayerColor* create(const Color4B& color, float width, float height);
    bool init() override;
    bool initWithColor(const Color4B& color, float width, float height);
    std::string getDescription() const override;

    void changeWidthAndHeight(float width, float height) { setContentSize({width, height}); }
    void changeWidth(float width) { changeWidthAndHeight(width, _contentSize.height); }
    void changeHeight(float height) { changeWidthAndHeight(_contentSize.width, height); }

    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }
    const BlendFunc& getBlendFunc() const { return _blend; }
    /// Of the corners: bottom left, bottom right, top left, top right.
    const std::array<Color4F, 4>& getCornerColors() const { return _colors; }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    void updateColor() override;

    std::array<Color4F, 4> _colors;

private:
    BlendFunc _blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    ColorQuadCommand _command;
};

}  // namespace engine
