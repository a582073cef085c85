// The Director's window, and the GL state that drawing starts from.

#include "base/log.h"
#include "math/BlendFunc.h"
#include "platform/GLView.h"
#include "renderer/GLStateCache.h"
#include "renderer/GraphicsCard.h"
#include "renderer/RenderState.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/targets/FrameBuffer.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"

namespace engine {

using GLState = RenderState::StateBlock;

void Director::setOpenGLView(GLView* view) {
    if (view == _view) return;
    _view = view;
    if (!view) return;
    GraphicsCard::getInstance()->gatherGPUInfo();
    setWinSize(view->getDesignResolutionSize());
    setGLDefaultValues();
    _renderer->initGLView();
    if (const unsigned error = glGetError()) logError("gl err:0x%04X after initGLView", error);
    _eventDispatcher->setEnabled(true);
}

void Director::updateWinSize() {
    if (!_view) return;
    setWinSize(_view->getDesignResolutionSize());
    setAlphaBlending(true);
    setDepthTest(false);
    setProjection(getProjection());
}

// --- GL state ---

void Director::setGLDefaultValues() {
    setAlphaBlending(true);
    setDepthTest(false);
    setProjection(getProjection());

    GLState& defaults = GLState::defaultState();
    defaults.setDepthFunction(GL_LEQUAL, false);
    defaults.setBlend(true, false);
    defaults.setDepthWrite(false, false);
    defaults.setCullFaceSide(GL_BACK, false);
    GLStateCache::set(DrawSetting::DEPTH_FUNCTION, GL_LEQUAL);
    GLStateCache::set(DrawSetting::BLEND, true);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, false);
    GLStateCache::set(DrawSetting::CULL_FACE_SIDE, GL_BACK);
    setCullEnabled(false, 0);
}

void Director::setAlphaBlending(bool on) {
    GLStateCache::blendFunc(GL_ONE, on ? GL_ONE_MINUS_SRC_ALPHA : GL_ZERO);
    checkGLError();
}

void Director::setClearColor(const Color4F& color) {
    _renderer->setClearColor(color);
    if (auto* window = experimental::FrameBuffer::getOrCreateDefaultFBO(_view)) window->setClearColor(color);
}

void Director::setDepthTest(bool on) {
    _renderer->setDepthTest(on);
}

void Director::setCullEnabled(bool enabled, uint8_t side) {
    GLState& defaults = GLState::defaultState();
    defaults.setCullFace(enabled, false);
    GLStateCache::set(DrawSetting::CULL_FACE, enabled);
    if (!enabled) return;
    const unsigned face = side == 0 ? GL_BACK : side == 1 ? GL_FRONT : GL_FRONT_AND_BACK;
    defaults.setCullFaceSide(face, false);
    GLStateCache::set(DrawSetting::CULL_FACE_SIDE, face);
}

}  // namespace engine
