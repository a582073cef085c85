#include "renderer/clearBuffers.h"

#include "renderer/RenderState.h"
#include "renderer/gl.h"

namespace engine {

void clearWithDepth(const Color4F& color, unsigned buffers) {
    using StateBlock = RenderState::StateBlock;
    StateBlock::applyDepthWrite(true);
    glClearColor(color.r, color.g, color.b, color.a);
    glClearDepth(1);
    glClear(buffers);
    StateBlock::applyDepthWrite(false);
    StateBlock::defaultState().setDepthWrite(false, false);
}

void clearBuffers(unsigned buffers, const ClearValues& values) {
    using StateBlock = RenderState::StateBlock;
    const bool depthWrite = StateBlock::currentState().isDepthWrite();
    StateBlock::applyDepthWrite(true);
    glClearColor(values.color.r, values.color.g, values.color.b, values.color.a);
    glClearDepth(values.depth);
    glClearStencil(values.stencil);
    glClear(buffers);
    StateBlock::applyDepthWrite(depthWrite);
}

}  // namespace engine
