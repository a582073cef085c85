#include "text/SystemText.h"

#include <algorithm>

#include "platform/FontDefinition.h"
#include "renderer/textures/Texture2D.h"
#include "scene/frameCommand.h"
#include "scene/nodeUtils.h"
#include "text/sharpTransform.h"

namespace engine {

SystemText::SystemText() = default;
SystemText::~SystemText() = default;

void SystemText::setText(const std::string& text, const FontDefinition& definition, bool async) {
    _next = RefPtr<Texture2D>::adopt(new Texture2D);
    _resState = RES_LOADING;
    const bool isBlank = text.find_first_not_of("\r\n") == text.npos;
    if (!isBlank && _next->initWithString(text.c_str(), definition, async) && async) return;
    _texture = _next->getName() ? _next : nullptr;
    _next = nullptr;
    _resState = _texture || isBlank ? RES_READY : RES_FAILED;
}

void SystemText::clear() {
    _texture = nullptr;
    _next = nullptr;
}

bool SystemText::update() {
    if (!_next || (!_next->getName() && !_next->getErrorCode())) return false;
    _resState = _next->getName() ? RES_READY : RES_FAILED;
    _texture = _resState == RES_READY ? _next : nullptr;
    _next = nullptr;
    return true;
}

Size SystemText::getSize() const {
    return _texture ? _texture->getContentSize() : Size();
}

void SystemText::setShadow(const Size& offset, const Color4B& color) {
    _shadowOffset = offset;
    _shadowColor = color;
}

Color4B SystemText::shadowColorOf(const FontDefinition& definition) {
    return {0, 0, 0, static_cast<uint8_t>(std::clamp(definition.shadowOpacity, 0.0f, 1.0f) * 255)};
}

BlendFunc SystemText::getBlendFunc() const {
    if (_blend) return *_blend;
    return BlendFunc::ofPicture(!_texture || _texture->hasPremultipliedAlpha());
}

void SystemText::draw(Node& node, Renderer& renderer, const Mat4& transform, uint32_t flags) {
    if (!_texture) return;
    const Mat4 sharp = sharpTransform(node, transform);
    if (_shadowColor) {
        Mat4 moved;
        sharp.translate(_shadowOffset.width, _shadowOffset.height, 0, &moved);
        drawPicture(_shadow, *_shadowColor, node, renderer, moved, flags);
    }
    drawPicture(_text, Color4B::WHITE, node, renderer, sharp, flags);
}

void SystemText::drawPicture(Picture& picture, const Color4B& color, Node& node, Renderer& renderer,
                             const Mat4& transform, uint32_t flags) {
    const Size size = getSize();
    if (!renderer.isTransientMode() && !renderer.checkVisibility(transform, size)) return;

    picture.quad.setRect({0, 0, size.width, size.height}, {0, 0, _texture->getMaxS(), _texture->getMaxT()},
                         tinted(node, color, _texture->hasPremultipliedAlpha()));
    QuadCommand& command = frameCommand(renderer, picture.command, node, flags);
    command.init(node.getGlobalZOrder(), _texture->getName(), node.getGLProgramState(), getBlendFunc(), &picture.quad,
                 1, transform, flags);
    renderer.addCommand(&command);
}

}  // namespace engine
