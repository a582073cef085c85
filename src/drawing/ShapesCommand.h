#pragma once

#include "drawing/ShapeBuffer.h"
#include "math/BlendFunc.h"
#include "math/Color.h"
#include "math/Mat4.h"
#include "renderer/commands/RenderCommand.h"

namespace engine {

class GLProgram;

/// Draws the shapes of a buffer, as they are when its turn comes.
class ShapesCommand : public RenderCommand {
public:
    ShapesCommand() : RenderCommand(Type::CUSTOM_COMMAND) {}
    void execute() override;

    ShapeBuffer* shapes = nullptr;
    std::unique_ptr<ShapeBuffer> ownShapes;  // What `shapes` points to, if its node may change before that.
    GLProgram* program = nullptr;
    BlendFunc blend = BlendFunc::ALPHA_PREMULTIPLIED;
    Mat4 modelView;
    Color4F color;  // Multiplied with that of each vertex.
    float lineWidth = 1;
};

}  // namespace engine
