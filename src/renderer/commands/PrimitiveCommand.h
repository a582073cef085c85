#pragma once

#include "math/BlendFunc.h"
#include "math/Mat4.h"
#include "renderer/commands/RenderCommand.h"

namespace engine {

class GLProgramState;
class Primitive;

/// Draws a primitive with a texture.
class PrimitiveCommand : public RenderCommand {
public:
    PrimitiveCommand() : RenderCommand(Type::PRIMITIVE_COMMAND) {}

    void init(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend, Primitive* primitive,
              const Mat4& modelView, uint32_t flags = 0);
    void execute() override;

private:
    unsigned _textureID = 0;
    GLProgramState* _programState = nullptr;
    BlendFunc _blend = BlendFunc::DISABLE;
    Primitive* _primitive = nullptr;
    Mat4 _modelView;
};

}  // namespace engine
