#include "sprites/AtlasNode.h"

#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/Texture2D.h"
#include "scene/frameCommand.h"
#include "scene/nodeUtils.h"

namespace engine {

AtlasNode::AtlasNode() = default;
AtlasNode::~AtlasNode() = default;

bool AtlasNode::initWithTexture(Texture2D* texture, const Size& itemSize) {
    if (!texture || itemSize.width <= 0 || itemSize.height <= 0) return false;
    const Size size = texture->getContentSize();
    _columns = static_cast<int>(size.width / itemSize.width);
    _rows = static_cast<int>(size.height / itemSize.height);
    if (_columns == 0 || _rows == 0) return false;
    _texture = texture;
    _itemSize = itemSize;
    _opacityModifyRGB = texture->hasPremultipliedAlpha();
    _blend = _opacityModifyRGB ? BlendFunc::ALPHA_PREMULTIPLIED : BlendFunc::ALPHA_NON_PREMULTIPLIED;
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP));
    return true;
}

void AtlasNode::showCells(const std::vector<int>& cells) {
    _quads.clear();
    if (!_texture) return;
    const Size size = _texture->getContentSize();
    // Of the whole texture, which may be larger than its content.
    const float width = _itemSize.width / size.width * _texture->getMaxS();
    const float height = _itemSize.height / size.height * _texture->getMaxT();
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
    if (_quads.empty()) return;
    QuadCommand& command = frameCommand(*renderer, _command, *this, flags);
    command.init(_globalZOrder, _texture->getName(), _glProgramState, _blend, _quads.data(),
                 static_cast<int>(_quads.size()), transform, flags);
    renderer->addCommand(&command);
}

}  // namespace engine
