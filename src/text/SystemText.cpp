#include "text/SystemText.h"

#include <algorithm>

#include "platform/FontDefinition.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"
#include "scene/nodeUtils.h"
#include "text/sharpTransform.h"

namespace engine {

SystemText::SystemText() : _contentScale(Director::getInstance()->getContentScaleFactor()) {}
SystemText::~SystemText() = default;

void SystemText::setText(const std::string& text, const FontDefinition& definition, bool async) {
    _next = RefPtr<Texture2D>::adopt(new Texture2D);
    _resState = RES_LOADING;
    _contentScale = Director::getInstance()->getContentScaleFactor();
    _isWhite = definition.fillColor == Color3B::WHITE &&
               (!definition.strokeEnabled || definition.strokeColor == Color3B::WHITE);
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

bool SystemText::isOutdated() const {
    return _contentScale != Director::getInstance()->getContentScaleFactor();
}

Size SystemText::getSize() const {
    return _texture ? _texture->getContentSize() : Size();
}

void SystemText::setShadow(const Size& offset, const std::optional<Color4B>& color) {
    _hasShadow = true;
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

void SystemText::draw(Node& node, const Color3B& light, Renderer& renderer, const Mat4& transform, uint32_t flags) {
    if (!_texture) return;
    const Mat4 sharp = sharpTransform(node, transform);
    if (_hasShadow) {
        Mat4 moved;
        sharp.translate(_shadowOffset.width, _shadowOffset.height, 0, &moved);
        // White letters take any colour, and are drawn together with the text.
        drawPicture(_shadow, _shadowColor.value_or(Color4B(light)), _shadowColor && !_isWhite, node, renderer, moved,
                    flags);
    }
    drawPicture(_text, Color4B(light), false, node, renderer, sharp, flags);
}

/// The picture multiplied by the colour; or its silhouette, which has the colour alone.
void SystemText::drawPicture(Picture& picture, const Color4B& color, bool isSilhouette, Node& node, Renderer& renderer,
                             const Mat4& transform, uint32_t flags) {
    const Size size = getSize();
    if (!renderer.isTransientMode() && !renderer.checkVisibility(transform, size)) return;

    picture.quad.setRect({0, 0, size.width, size.height}, {0, 0, _texture->getMaxS(), _texture->getMaxT()},
                         faded(node, color, !isSilhouette && _texture->hasPremultipliedAlpha()));
    GLProgramState* program =
        isSilhouette ? GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_A8_COLOR_NO_MVP)
                     : node.getGLProgramState();
    const BlendFunc blend = isSilhouette ? BlendFunc::ALPHA_NON_PREMULTIPLIED : getBlendFunc();
    QuadCommand& command = frameCommand(renderer, picture.command, node, flags);
    command.init(node.getGlobalZOrder(), _texture->getName(), program, blend, &picture.quad, 1, transform, flags);
    renderer.addCommand(&command);
}

}  // namespace engine
