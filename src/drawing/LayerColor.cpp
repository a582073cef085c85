#include "drawing/LayerColor.h"

#include "base/autoreleased.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/Director.h"
#include "scene/frameCommand.h"

namespace engine {

LayerColor* LayerColor::create(const Color4B& color) {
    const Size& size = Director::getInstance()->getWinSize();
    return create(color, size.width, size.height);
}

LayerColor* LayerColor::create(const Color4B& color, float width, float height) {
    return autoreleased(new LayerColor, &LayerColor::initWithColor, color, width, height);
}

bool LayerColor::init() {
    const Size& size = _director->getWinSize();
    return initWithColor({0, 0, 0, 0}, size.width, size.height);
}

bool LayerColor::initWithColor(const Color4B& color, float width, float height) {
    _displayedColor = _realColor = Color3B(color);
    _displayedOpacity = _realOpacity = color.a;
    updateColor();
    setContentSize({width, height});
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_COLOR_NO_MVP));
    return true;
}

std::string LayerColor::getDescription() const {
    return "<LayerColor | Tag = " + std::to_string(_tag) + ">";
}

void LayerColor::updateColor() {
    _colors.fill({static_cast<float>(_displayedColor.r) / 255, static_cast<float>(_displayedColor.g) / 255,
                  static_cast<float>(_displayedColor.b) / 255, static_cast<float>(_displayedOpacity) / 255});
}

void LayerColor::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    ColorQuadCommand& command = frameCommand(*renderer, _command, *this, flags);
    command.init(_globalZOrder, transform, flags);
    command.program = getGLProgram();
    command.blend = _blend;
    command.modelView = transform;
    command.colors = _colors;
    const float width = _contentSize.width, height = _contentSize.height;
    command.corners = {Vec3(0, 0, 0), Vec3(width, 0, 0), Vec3(0, height, 0), Vec3(width, height, 0)};
    for (Vec3& corner : command.corners) {
        Vec4 point(corner.x, corner.y, 0, 1);
        _modelViewTransform.transformVector(&point);
        corner = Vec3(point.x, point.y, point.z) * (1 / point.w);
    }
    renderer->addCommand(&command);
}

}  // namespace engine
