#include "renderer/clearBuffers.h"

#include "math/Color.h"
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

}  // namespace engine
