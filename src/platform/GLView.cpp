#include "platform/GLView.h"

#include <algorithm>
#include <cmath>

#include "platform/WindowListener.h"
#include "renderer/gl.h"

namespace engine {

static GLContextAttrs contextAttributes;

void GLView::setGLContextAttrs(const GLContextAttrs& attributes) {
    contextAttributes = attributes;
}
const GLContextAttrs& GLView::getGLContextAttrs() {
    return contextAttributes;
}

void GLView::setFrameSize(float width, float height) {
    if (_keepDesignSize) return followWindow({width, height});
    _frameSize = {width, height};
    _designResolutionSize = _frameSize;
    updateDesignResolutionSize();
}

void GLView::followWindow(const Size& frame) {
    _frameSize = frame;
    if (_resolutionPolicy == ResolutionPolicy::UNSET) {
        placeViewPort();
    } else {
        updateDesignResolutionSize();
    }
}

void GLView::setDesignResolutionSize(float width, float height, ResolutionPolicy policy) {
    if (width == 0 || height == 0) return;
    _designResolutionSize = {width, height};
    _requestedDesignResolutionSize = _designResolutionSize;
    _resolutionPolicy = policy;
    updateDesignResolutionSize();
}

void GLView::updateDesignResolutionSize() {
    Size& design = _designResolutionSize;
    if (_frameSize.width <= 0 || _frameSize.height <= 0 || design.width <= 0 || design.height <= 0) return;

    _scaleX = _frameSize.width / design.width;
    _scaleY = _frameSize.height / design.height;
    switch (_resolutionPolicy) {
        case ResolutionPolicy::COVER:
            _scaleX = _scaleY = std::max(_scaleX, _scaleY);
            break;
        case ResolutionPolicy::CONTAIN:
            _scaleX = _scaleY = std::min(_scaleX, _scaleY);
            break;
        case ResolutionPolicy::FIXED_HEIGHT:
            _scaleX = _scaleY;
            design.width = std::ceil(_frameSize.width / _scaleX);
            break;
        case ResolutionPolicy::FIXED_WIDTH:
            _scaleY = _scaleX;
            design.height = std::ceil(_frameSize.height / _scaleY);
            break;
        case ResolutionPolicy::STRETCH:
        case ResolutionPolicy::UNSET:
            break;
    }
    placeViewPort();
}

void GLView::placeViewPort() {
    const Size shown(_designResolutionSize.width * _scaleX, _designResolutionSize.height * _scaleY);
    _viewPortRect = {(_frameSize.width - shown.width) / 2, (_frameSize.height - shown.height) / 2, shown.width,
                     shown.height};
    windowListener().onDesignResolutionChanged();
    glViewport(0, 0, static_cast<int>(_frameSize.width), static_cast<int>(_frameSize.height));
}

Size GLView::getVisibleSize() const {
    if (_resolutionPolicy != ResolutionPolicy::COVER) return _designResolutionSize;
    return {_frameSize.width / _scaleX, _frameSize.height / _scaleY};
}

Vec2 GLView::getVisibleOrigin() const {
    if (_resolutionPolicy != ResolutionPolicy::COVER) return {};
    const Size visible = getVisibleSize();
    return {(_designResolutionSize.width - visible.width) / 2, (_designResolutionSize.height - visible.height) / 2};
}

Vec2 GLView::toFrame(const Vec2& point) const {
    return {_viewPortRect.origin.x + point.x * _scaleX, _frameSize.height - _viewPortRect.origin.y - point.y * _scaleY};
}

Rect GLView::toPixels(float x, float y, float width, float height) const {
    const float pixels = pixelsPerPoint();
    return {(x * _scaleX + _viewPortRect.origin.x) * pixels, (y * _scaleY + _viewPortRect.origin.y) * pixels,
            width * _scaleX * pixels, height * _scaleY * pixels};
}

void GLView::setViewPortInPoints(float x, float y, float width, float height) {
    const Rect rect = toPixels(x, y, width, height);
    windowListener().onDefaultViewportChanged(rect.origin.x, rect.origin.y, rect.size.width, rect.size.height);
}

void GLView::setScissorInPoints(float x, float y, float width, float height) {
    const Rect rect = toPixels(x, y, width, height);
    glScissor(static_cast<int>(rect.origin.x), static_cast<int>(rect.origin.y), static_cast<int>(rect.size.width),
              static_cast<int>(rect.size.height));
}

bool GLView::isScissorEnabled() const {
    return glIsEnabled(GL_SCISSOR_TEST);
}

Rect GLView::getScissorRect() const {
    float box[4] = {};
    glGetFloatv(GL_SCISSOR_BOX, box);
    const float pixels = pixelsPerPoint();
    const float scaleX = _scaleX * pixels;
    const float scaleY = _scaleY * pixels;
    return {(box[0] - _viewPortRect.origin.x * pixels) / scaleX, (box[1] - _viewPortRect.origin.y * pixels) / scaleY,
            box[2] / scaleX, box[3] / scaleY};
}

}  // namespace engine
