#include "sprites/AtlasNode.h"

#include "base/autoreleased.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/TextureCache.h"
#include "scene/frameCommand.h"
#include "scene/nodeUtils.h"

namespace engine {

AtlasNode::AtlasNode() = default;
AtlasNode::~AtlasNode() = default;

AtlasNode* AtlasNode::create(const std::string& file, const Size& itemSize) {
    return autoreleased(new AtlasNode, [&](AtlasNode& node) {
        return node.initWithTexture(TextureCache::getInstance()->addImage(file), itemSize);
    });
}

bool AtlasNode::initWithTexture(Texture2D* texture, const Size& itemSize) {
    if (!texture || itemSize.width <= 0 || itemSize.height <= 0) return false;
    const Size size = _ignoresContentScaleFactor ? texture->getContentSizeInPixels() : texture->getContentSize();
    if (size.width < itemSize.width || size.height < itemSize.height) return false;
    _columns = static_cast<int>(size.width / itemSize.width);
    _rows = static_cast<int>(size.height / itemSize.height);
    _itemSize = itemSize;
    // The whole texture may be larger than its content.
    _cellInTexture = {itemSize.width / size.width * texture->getMaxS(),
                      itemSize.height / size.height * texture->getMaxT()};
    setTexture(texture);
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP));
    return true;
}

void AtlasNode::setTexture(Texture2D* texture) {
    if (!texture) return;
    _texture = texture;
    setOpacityModifyRGB(texture->hasPremultipliedAlpha());
    _blend = BlendFunc::ofPicture(_opacityModifyRGB);
}

void AtlasNode::showCells(const std::vector<int>& cells) {
    _quads.clear();
    const float width = _cellInTexture.width, height = _cellInTexture.height;
    float x = -_itemSize.width;
    for (const int cell : cells) {
        x += _itemSize.width;
        if (cell < 0 || cell >= _columns * _rows) continue;
        const float left = static_cast<float>(cell % _columns) * width, right = left + width;
        const float top = static_cast<float>(cell / _columns) * height, bottom = top + height;
        TexturedQuad& quad = _quads.emplace_back();
        quad.topLeft = {{x, _itemSize.height, 0}, {}, {left, top}};
        quad.bottomLeft = {{x, 0, 0}, {}, {left, bottom}};
        quad.topRight = {{x + _itemSize.width, _itemSize.height, 0}, {}, {right, top}};
        quad.bottomRight = {{x + _itemSize.width, 0, 0}, {}, {right, bottom}};
    }
    _quadsToDraw = _quads.size();
    updateColor();
}

void AtlasNode::setOpacityModifyRGB(bool modify) {
    if (_opacityModifyRGB == modify) return;
    _opacityModifyRGB = modify;
    updateColor();
}

void AtlasNode::updateColor() {
    const Color4B color = tinted(*this, Color4B::WHITE, _opacityModifyRGB);
    for (TexturedQuad& quad : _quads) {
        quad.topLeft.color = quad.bottomLeft.color = quad.topRight.color = quad.bottomRight.color = color;
    }
}

void AtlasNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (_quadsToDraw == 0) return;
    QuadCommand& command = frameCommand(*renderer, _command, *this, flags);
    command.init(_globalZOrder, _texture->getName(), _glProgramState, _blend, _quads.data(),
                 static_cast<int>(_quadsToDraw), transform, flags);
    renderer->addCommand(&command);
}

}  // namespace engine
