#pragma once

#include "renderer/RenderState.h"
#include "renderer/glCheck.h"

namespace engine {

/// The state in which the commands of a queue are drawn.
inline void setQueueState(bool blend, bool depthTest, bool depthWrite) {
    using StateBlock = RenderState::StateBlock;
    StateBlock::applyBlend(blend);
    StateBlock::applyDepthTest(depthTest);
    StateBlock::applyDepthWrite(depthWrite);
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
        StateBlock::applyCullFace(_cullFace);
        StateBlock::applyDepthTest(_depthTest);
        StateBlock::applyDepthWrite(_depthWrite);
        StateBlock::applyBlend(true);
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

    const bool _cullFace = StateBlock::currentState().isCullFace();
    const bool _depthTest = StateBlock::currentState().isDepthTest();
    const bool _depthWrite = StateBlock::currentState().isDepthWrite();
    const bool _defaultBlend = StateBlock::defaultState().isBlend();
    const bool _defaultDepthTest = StateBlock::defaultState().isDepthTest();
    const bool _defaultDepthWrite = StateBlock::defaultState().isDepthWrite();
};

}  // namespace engine
