#pragma once

#include <array>

#include "math/BlendFunc.h"
#include "math/Color.h"
#include "math/Mat4.h"
#include "math/Vec3.h"
#include "renderer/commands/RenderCommand.h"

namespace engine {

class GLProgram;

/// A rectangle with a colour at each corner: bottom left, bottom right, top left, top right.
class ColorQuadCommand : public RenderCommand {
public:
    ColorQuadCommand() : RenderCommand(Type::CUSTOM_COMMAND) {}
    void execute() override;

    GLProgram* program = nullptr;
    BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    Mat4 modelView;
    std::array<Vec3, 4> corners;  // In the view, as they are drawn.
    std::array<Color4F, 4> colors;
};

}  // namespace engine
