#include "renderer/clearBuffers.h"

#include "renderer/GLStateCache.h"
#include "renderer/RenderState.h"
#include "renderer/gl.h"

namespace engine {

void clearWithDepth(const Color4F& color, unsigned buffers) {
    using StateBlock = RenderState::StateBlock;
    GLStateCache::set(DrawSetting::DEPTH_WRITE, true);
    glClearColor(color.r, color.g, color.b, color.a);
    glClearDepth(1);
    glClear(buffers);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, false);
    StateBlock::defaultState().setDepthWrite(false, false);
}

void clearBuffers(unsigned buffers, const ClearValues& values) {
    const bool depthWrite = GLStateCache::get(DrawSetting::DEPTH_WRITE);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, true);
    glClearColor(values.color.r, values.color.g, values.color.b, values.color.a);
    glClearDepth(values.depth);
    glClearStencil(values.stencil);
    glClear(buffers);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, depthWrite);
}

}  // namespace engine
