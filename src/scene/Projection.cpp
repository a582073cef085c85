#include "scene/Projection.h"

#include "base/log.h"
#include "math/Vec4.h"
#include "platform/GLView.h"
#include "renderer/GLStateCache.h"

namespace engine {

Projection::Projection() = default;
Projection::~Projection() = default;

void Projection::initProjection() {
    _kind = PROJECTION_2D;
    _contentScaleFactor = 1;
}

void Projection::initMatrixStack() {
    for (TransformStack& stack : _matrices) stack = TransformStack();
}

void Projection::setProjection(int kind) {
    const float width = _winSize.width, height = _winSize.height;
    if (width == 0 || height == 0) {
        logDebugError("engine: warning, Director::setProjection() failed because size is 0");
        return;
    }
    setViewport();
    if (kind == PROJECTION_3D) {
        Mat4 perspective, lookAt;
        Mat4::createPerspective(60, width / height, 10, getZEye() + height / 2, &perspective);
        Mat4::createLookAt({width / 2, height / 2, getZEye()}, {width / 2, height / 2, 0}, {0, 1, 0}, &lookAt);
        loadMatrix(MATRIX_STACK_PROJECTION, perspective * lookAt);
        loadIdentityMatrix(MATRIX_STACK_MODELVIEW);
    } else if (kind == PROJECTION_2D) {
        Mat4 flat;
        Mat4::createOrthographicOffCenter(0, width, 0, height, -1024, 1024, &flat);
        loadMatrix(MATRIX_STACK_PROJECTION, flat);
        loadIdentityMatrix(MATRIX_STACK_MODELVIEW);
    }
    _kind = kind;
    GLStateCache::setProjectionMatrixDirty();
    onProjectionChanged();
}

void Projection::setViewport() {
    if (_view) _view->setViewPortInPoints(0, 0, _winSize.width, _winSize.height);
}

Size Projection::getVisibleSize() const {
    return _view ? _view->getVisibleSize() : Size();
}

Vec2 Projection::getVisibleOrigin() const {
    return _view ? _view->getVisibleOrigin() : Vec2();
}

Vec2 Projection::convertToGL(const Vec2& point) const {
    const Mat4 transform = getMatrix(MATRIX_STACK_PROJECTION) * getMatrix(MATRIX_STACK_MODELVIEW);
    Vec4 clip(2 * point.x / _winSize.width - 1, 1 - 2 * point.y / _winSize.height, transform.m[14] / transform.m[15],
              1);
    transform.getInversed().transformVector(&clip);
    return {clip.x / clip.w, clip.y / clip.w};
}

Vec2 Projection::convertToUI(const Vec2& point) const {
    const Mat4 transform = getMatrix(MATRIX_STACK_PROJECTION) * getMatrix(MATRIX_STACK_MODELVIEW);
    Vec4 clip(point.x, point.y, 0, 1);
    transform.transformVector(&clip);
    return {_winSize.width * (clip.x / clip.w * 0.5f + 0.5f), _winSize.height * (0.5f - clip.y / clip.w * 0.5f)};
}

}  // namespace engine
