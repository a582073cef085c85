#pragma once

#include <vector>

#include "math/BlendFunc.h"
#include "renderer/buffers/TexturedVertex.h"
#include "renderer/commands/QuadCommand.h"
#include "scene/Node.h"

namespace engine {

class Texture2D;

/// Draws pieces of a picture that is cut into cells of one size, numbered row by row from the top left.
class AtlasNode : public Node {
public:
    /// The size of a cell is in points. False without a picture, or when it holds no whole cell.
    bool initWithTexture(Texture2D* texture, const Size& itemSize);
    Texture2D* getTexture() const { return _texture; }
    const Size& getItemSize() const { return _itemSize; }

    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }
    const BlendFunc& getBlendFunc() const { return _blend; }
    /// Are the colours multiplied by the opacity, as for textures that are?
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    AtlasNode();
    ~AtlasNode() override;

    /// Shows the cells side by side. The place of one that isn't in the picture stays free.
    void showCells(const std::vector<int>& cells);
    void updateColor() override;

private:
    RefPtr<Texture2D> _texture;
    Size _itemSize;
    int _columns = 0;
    int _rows = 0;
    BlendFunc _blend = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _opacityModifyRGB = true;
    std::vector<TexturedQuad> _quads;
    QuadCommand _command;
};

}  // namespace engine
