#pragma once

#include <algorithm>
#include <string>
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
    /// Null when the picture can't be read or holds no whole cell.
    static AtlasNode* create(const std::string& file, const Size& itemSize);
    /// The size of a cell is in points. False without a picture, or when it holds no whole cell.
    bool initWithTexture(Texture2D* texture, const Size& itemSize);
    Texture2D* getTexture() const { return _texture; }
    /// Another picture that is arranged like the first. Null changes nothing.
    void setTexture(Texture2D* texture);
    const Size& getItemSize() const { return _itemSize; }
    /// From the next initialisation on, a cell is cut from the picture as if its size were in pixels.
    void setIgnoreContentScaleFactor(bool ignore) { _ignoresContentScaleFactor = ignore; }

    /// Shows the cells side by side. The place of one that isn't in the picture stays free.
    void showCells(const std::vector<int>& cells);
    /// Only so many of those are drawn, until other cells are shown.
    void setQuadsToDraw(size_t count) { _quadsToDraw = std::min(count, _quads.size()); }
    size_t getQuadsToDraw() const { return _quadsToDraw; }

    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }
    const BlendFunc& getBlendFunc() const { return _blend; }
    /// Are the colours multiplied by the opacity, as for textures that are?
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    AtlasNode();
    ~AtlasNode() override;

    void updateColor() override;

private:
    RefPtr<Texture2D> _texture;
    Size _itemSize;
    Size _cellInTexture;  // In texture coordinates.
    int _columns = 0;
    int _rows = 0;
    BlendFunc _blend = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _opacityModifyRGB = true;
    bool _ignoresContentScaleFactor = false;
    std::vector<TexturedQuad> _quads;
    size_t _quadsToDraw = 0;
    QuadCommand _command;
};

}  // namespace engine
