#pragma once

#include "math/BlendFunc.h"
#include "math/Mat4.h"
#include "renderer/commands/RenderCommand.h"

namespace engine {

class GLProgram;
class TextureAtlas;

/// Draws all quads of an atlas.
class BatchCommand : public RenderCommand {
public:
    BatchCommand() : RenderCommand(Type::BATCH_COMMAND) {}

    void init(float order, GLProgram* program, const BlendFunc& blend, TextureAtlas* atlas, const Mat4& modelView,
              uint32_t flags = 0);
    void execute() override;

private:
    GLProgram* _program = nullptr;
    TextureAtlas* _atlas = nullptr;
    BlendFunc _blend = BlendFunc::DISABLE;
    Mat4 _modelView;
};

}  // namespace engine
