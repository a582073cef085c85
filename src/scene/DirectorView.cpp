// How the Director's scenes lie in the window: matrices, projection, sizes, and the GL state that drawing starts from.

#include "renderer/GraphicsCard.h"
#include "base/log.h"
#include "math/BlendFunc.h"
#include "math/Vec4.h"
#include "platform/GLView.h"
#include "renderer/GLStateCache.h"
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
    _winSize = view->getDesignResolutionSize();
    setGLDefaultValues();
    _renderer->initGLView();
    if (const unsigned error = glGetError()) logError("gl err:0x%04X after initGLView", error);
    _eventDispatcher->setEnabled(true);
}

// --- Matrices and projection ---

void Director::initMatrixStack() {
    for (TransformStack& stack : _matrices) stack = TransformStack();
}

void Director::setProjection(int projection) {
    const float width = _winSize.width, height = _winSize.height;
    if (width == 0 || height == 0) {
        logDebugError("engine: warning, Director::setProjection() failed because size is 0");
        return;
    }
    setViewport();
    if (projection == PROJECTION_3D) {
        Mat4 perspective, lookAt;
        Mat4::createPerspective(60, width / height, 10, getZEye() + height / 2, &perspective);
        Mat4::createLookAt({width / 2, height / 2, getZEye()}, {width / 2, height / 2, 0}, {0, 1, 0}, &lookAt);
        loadMatrix(MATRIX_STACK_PROJECTION, perspective * lookAt);
        loadIdentityMatrix(MATRIX_STACK_MODELVIEW);
    } else if (projection == PROJECTION_2D) {
        Mat4 flat;
        Mat4::createOrthographicOffCenter(0, width, 0, height, -1024, 1024, &flat);
        loadMatrix(MATRIX_STACK_PROJECTION, flat);
        loadIdentityMatrix(MATRIX_STACK_MODELVIEW);
    }
    _projection = projection;
    GLStateCache::setProjectionMatrixDirty();
    _eventDispatcher->dispatchCustomEvent("director_projection_changed", this);
}

// --- GL state ---

void Director::setGLDefaultValues() {
    setAlphaBlending(true);
    setDepthTest(false);
    setProjection(_projection);

    GLState& defaults = GLState::defaultState();
    defaults.setDepthFunction(GL_LEQUAL, false);
    defaults.setBlend(true, false);
    defaults.setDepthWrite(false, false);
    defaults.setCullFaceSide(GL_BACK, false);
    GLState::applyDepthFunction(GL_LEQUAL);
    GLState::applyBlend(true);
    GLState::applyDepthWrite(false);
    GLState::applyCullFaceSide(GL_BACK);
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
    GLState::applyCullFace(enabled);
    if (!enabled) return;
    const unsigned face = side == 0 ? GL_BACK : side == 1 ? GL_FRONT : GL_FRONT_AND_BACK;
    defaults.setCullFaceSide(face, false);
    GLState::applyCullFaceSide(face);
}

void Director::setViewport() {
    if (_view) _view->setViewPortInPoints(0, 0, _winSize.width, _winSize.height);
}

// --- Sizes and points ---

void Director::updateWinSize() {
    if (!_view) return;
    _winSize = _view->getDesignResolutionSize();
    setAlphaBlending(true);
    setDepthTest(false);
    setProjection(_projection);
}

Size Director::getWinSizeInPixels() const {
    return {_winSize.width * _contentScaleFactor, _winSize.height * _contentScaleFactor};
}

Size Director::getVisibleSize() const {
    return _view ? _view->getVisibleSize() : Size();
}

Vec2 Director::getVisibleOrigin() const {
    return _view ? _view->getVisibleOrigin() : Vec2();
}

Vec2 Director::convertToGL(const Vec2& point) const {
    const Mat4 transform = getMatrix(MATRIX_STACK_PROJECTION) * getMatrix(MATRIX_STACK_MODELVIEW);
    Vec4 clip(2 * point.x / _winSize.width - 1, 1 - 2 * point.y / _winSize.height, transform.m[14] / transform.m[15],
              1);
    transform.getInversed().transformVector(&clip);
    return {clip.x / clip.w, clip.y / clip.w};
}

Vec2 Director::convertToUI(const Vec2& point) const {
    const Mat4 transform = getMatrix(MATRIX_STACK_PROJECTION) * getMatrix(MATRIX_STACK_MODELVIEW);
    Vec4 clip(point.x, point.y, 0, 1);
    transform.transformVector(&clip);
    return {_winSize.width * (clip.x / clip.w * 0.5f + 0.5f), _winSize.height * (0.5f - clip.y / clip.w * 0.5f)};
}

}  // namespace engine
