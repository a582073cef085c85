#pragma once

#include "renderer/GLStateCache.h"
#include "renderer/RenderState.h"
#include "renderer/glCheck.h"

namespace engine {

/// The state in which the commands of a queue are drawn.
inline void setQueueState(bool blend, bool depthTest, bool depthWrite) {
    using StateBlock = RenderState::StateBlock;
    GLStateCache::set(DrawSetting::BLEND, blend);
    GLStateCache::set(DrawSetting::DEPTH_TEST, depthTest);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, depthWrite);
    // What a mesh sets for itself goes back to these.
    StateBlock& defaults = StateBlock::defaultState();
    defaults.setBlend(blend, false);
    defaults.setDepthTest(depthTest, false);
    defaults.setDepthWrite(depthWrite, false);
}

/// Around the drawing of a queue, which may lie inside another: at the end culling, depth and the default state are as
/// they were, and blending is on.
class QueueStateGuard {
public:
    QueueStateGuard() = default;
    ~QueueStateGuard() {
        GLStateCache::set(DrawSetting::CULL_FACE, _cullFace);
        GLStateCache::set(DrawSetting::DEPTH_TEST, _depthTest);
        GLStateCache::set(DrawSetting::DEPTH_WRITE, _depthWrite);
        GLStateCache::set(DrawSetting::BLEND, true);
        StateBlock& defaults = StateBlock::defaultState();
        defaults.setBlend(_defaultBlend, false);
        defaults.setDepthTest(_defaultDepthTest, false);
        defaults.setDepthWrite(_defaultDepthWrite, false);
        checkGLError();
    }
    QueueStateGuard(const QueueStateGuard&) = delete;
    QueueStateGuard& operator=(const QueueStateGuard&) = delete;

private:
    using StateBlock = RenderState::StateBlock;

    const bool _cullFace = GLStateCache::get(DrawSetting::CULL_FACE);
    const bool _depthTest = GLStateCache::get(DrawSetting::DEPTH_TEST);
    const bool _depthWrite = GLStateCache::get(DrawSetting::DEPTH_WRITE);
    const bool _defaultBlend = StateBlock::defaultState().isBlend();
    const bool _defaultDepthTest = StateBlock::defaultState().isDepthTest();
    const bool _defaultDepthWrite = StateBlock::defaultState().isDepthWrite();
};

}  // namespace engine
