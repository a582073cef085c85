#include "renderer/commands/PrimitiveCommand.h"

#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/buffers/Primitive.h"
#include "renderer/programs/GLProgramState.h"

namespace engine {

void PrimitiveCommand::init(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend,
                            Primitive* primitive, const Mat4& modelView, uint32_t flags) {
    RenderCommand::init(order, modelView, flags);
    _textureID = texture;
    _programState = state;
    _blend = blend;
    _primitive = primitive;
    _modelView = modelView;
}

void PrimitiveCommand::execute() {
    GLStateCache::bindTexture2D(_textureID);
    GLStateCache::blendFunc(_blend.src, _blend.dst);
    _programState->apply(_modelView);
    _primitive->draw();
    Renderer::getCurrent()->countDraw(_primitive->getCount());
}

}  // namespace engine
