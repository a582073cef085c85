#include "renderer/commands/BatchCommand.h"

#include "renderer/GLStateCache.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/textures/TextureAtlas.h"

namespace engine {

void BatchCommand::init(float order, GLProgram* program, const BlendFunc& blend, TextureAtlas* atlas,
                        const Mat4& modelView, uint32_t flags) {
    RenderCommand::init(order, modelView, flags);
    _program = program;
    _blend = blend;
    _atlas = atlas;
    _modelView = modelView;
}

void BatchCommand::execute() {
    _program->use();
    _program->setUniformsForBuiltins(_modelView);
    GLStateCache::blendFunc(_blend.src, _blend.dst);
    _atlas->drawQuads();
}

}  // namespace engine
