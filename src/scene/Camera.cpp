#include "scene/Camera.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/autoreleased.h"
#include "math/AABB.h"
#include "renderer/clearBuffers.h"
#include "renderer/gl.h"
#include "renderer/targets/FrameBuffer.h"
#include "scene/CameraBackgroundBrush.h"
#include "scene/Director.h"
#include "scene/Scene.h"

namespace engine {

Camera* Camera::_visitingCamera = nullptr;
static Camera::Viewport defaultViewport{0, 0, 0, 0};

Camera::Camera() = default;
Camera::~Camera() {
    setScene(nullptr);
}

Camera* Camera::create() {
    return autoreleased(new Camera, &Camera::initDefault);
}

Camera* Camera::createPerspective(float fieldOfView, float aspect, float near, float far) {
    return autoreleased(new Camera, &Camera::initPerspective, fieldOfView, aspect, near, far);
}

Camera* Camera::createOrthographic(float left, float right, float bottom, float top, float near, float far) {
    return autoreleased(new Camera, &Camera::initOrthographic, left, right, bottom, top, near, far);
}

const Camera::Viewport& Camera::getDefaultViewport() {
    return defaultViewport;
}
void Camera::setDefaultViewport(const Viewport& viewport) {
    defaultViewport = viewport;
}

// --- Projection ---

bool Camera::initDefault() {
    const Size& size = _director->getWinSize();
    if (_director->getProjection() != Director::PROJECTION_3D) {
        setPosition3D({0, 0, 0});
        setRotation3D({0, 0, 0});
        return initOrthographic(0, size.width, 0, size.height, -1024, 1024);
    }
    const float eye = _director->getZEye();
    initPerspective(60, size.width / size.height, 10, eye + size.height / 2);
    setPosition3D({size.width / 2, size.height / 2, eye});
    lookAt({size.width / 2, size.height / 2, 0});
    return true;
}

bool Camera::initPerspective(float fieldOfView, float aspect, float near, float far) {
    Mat4 projection;
    Mat4::createPerspective(fieldOfView, aspect, near, far, &projection);
    _near = near;
    _far = far;
    setProjectionMatrix(projection);
    return true;
}

bool Camera::initOrthographic(float left, float right, float bottom, float top, float near, float far) {
    Mat4 projection;
    Mat4::createOrthographicOffCenter(left, right, bottom, top, near, far, &projection);
    _near = near;
    _far = far;
    setProjectionMatrix(projection);
    return true;
}

void Camera::setProjectionMatrix(const Mat4& projection) {
    _projection = projection;
    _viewProjectionDirty = _frustumDirty = true;
}

void Camera::setOrder(signed char order) {
    if (_order == order) return;
    _order = order;
    if (_scene) _scene->setCameraOrderDirty();
}

void Camera::setFrameBuffer(experimental::FrameBuffer* frameBuffer) {
    if (_frameBuffer == frameBuffer) return;
    _frameBuffer = frameBuffer;
    if (_scene) _scene->setCameraOrderDirty();
}

int Camera::getRenderOrder() const {
    return (_frameBuffer ? _frameBuffer->getId() << 8 : 0x7f00) + _order;
}

// --- View ---

void Camera::lookAt(const Vec3& target, const Vec3& up) {
    Vec3 back = getPosition3D() - target;
    back.normalize();
    Vec3 right;
    Vec3::cross(up, back, &right);
    right.normalize();
    Vec3 top;
    Vec3::cross(back, right, &top);
    const Mat4 rotation(right.x, top.x, back.x, 0, right.y, top.y, back.y, 0, right.z, top.z, back.z, 0, 0, 0, 0, 1);
    Quaternion quaternion;
    rotation.getRotation(&quaternion);
    setRotationQuat(quaternion);
}

const Mat4& Camera::getViewMatrix() {
    // A scene that is moved doesn't take its cameras along: it moves in the picture.
    const Mat4 world = getNodeToParentTransform(getScene());
    if (std::memcmp(world.m, _world.m, sizeof world.m) != 0) {
        _world = world;
        _view = world.getInversed();
        _viewChanged = _viewProjectionDirty = _frustumDirty = true;
    }
    return _view;
}

const Mat4& Camera::getViewProjectionMatrix() {
    getViewMatrix();
    return getViewProjectionMatrixCached(false);
}

const Mat4& Camera::getViewProjectionMatrixCached(bool clearDirty) {
    if (_viewProjectionDirty) Mat4::multiply(_projection, _view, &_viewProjection);
    if (clearDirty) _viewProjectionDirty = false;
    return _viewProjection;
}

uint32_t Camera::getViewDepthKey(const Mat4& modelView) const {
    const float* v = _view.m;
    const float* m = modelView.m;
    const float z = v[2] * m[12] + v[6] * m[13] + v[10] * m[14] + v[14];
    if (z >= -0.002f) return 0x3000002;
    // Farther than the key can say counts as farthest.
    return 0x3000000 | static_cast<uint32_t>(std::min(z * -100.0f, 16777215.0f));
}

void Camera::updateFrustum() {
    // The scene looked where the camera is before it let it visit.
    if (this != _visitingCamera) getViewMatrix();
    if (!_frustumDirty) return;
    const float* m = getViewProjectionMatrixCached(false).m;
    const auto row = [m](int i) { return Vec4(m[i], m[i + 4], m[i + 8], m[i + 12]); };
    const Vec4 w = row(3);
    for (int axis = 0; axis < 3; ++axis) {
        _frustum[axis * 2] = w + row(axis);
        _frustum[axis * 2 + 1] = w - row(axis);
    }
    for (Vec4& plane : _frustum) {
        const float length = std::sqrt(plane.x * plane.x + plane.y * plane.y + plane.z * plane.z);
        if (length > 0) plane = Vec4(plane.x / length, plane.y / length, plane.z / length, plane.w / length);
    }
    _frustumDirty = false;
}

bool Camera::isVisibleInFrustum(const AABB& box) {
    updateFrustum();
    return std::none_of(_frustum.begin(), _frustum.end(), [&](const Vec4& plane) {
        // The corner farthest along the plane's normal decides.
        const float x = plane.x >= 0 ? box.max.x : box.min.x;
        const float y = plane.y >= 0 ? box.max.y : box.min.y;
        const float z = plane.z >= 0 ? box.max.z : box.min.z;
        return plane.x * x + plane.y * y + plane.z * z + plane.w < 0;
    });
}

bool Camera::isSphereVisibleInFrustum(const Vec3& center, float radius) {
    updateFrustum();
    return std::none_of(_frustum.begin(), _frustum.end(), [&](const Vec4& plane) {
        return plane.x * center.x + plane.y * center.y + plane.z * center.z + plane.w < -radius;
    });
}

Vec3 Camera::project(const Vec3& world, bool fast) {
    if (!fast) getViewMatrix();
    const Size& size = _director->getWinSize();
    Vec4 clip;
    getViewProjectionMatrixCached(false).transformVector(Vec4(world.x, world.y, world.z, 1), &clip);
    if (clip.w == 0) return {};
    return {(clip.x / clip.w + 1) * 0.5f * size.width, (clip.y / clip.w + 1) * 0.5f * size.height,
            (clip.z / clip.w + 1) * 0.5f};
}

Vec3 Camera::unproject(const Size& viewport, const Vec3& screen, bool fast) {
    if (!fast) getViewMatrix();
    if (viewport.width == 0 || viewport.height == 0) return {};
    Vec4 point(screen.x / viewport.width * 2 - 1, screen.y / viewport.height * 2 - 1, screen.z * 2 - 1, 1);
    getViewProjectionMatrixCached(false).getInversed().transformVector(&point);
    if (point.w == 0) return {};
    return {point.x / point.w, point.y / point.w, point.z / point.w};
}

// --- Drawing ---

void Camera::apply() {
    if (_frameBuffer) _frameBuffer->applyFBO();
    applyViewport();
}

void Camera::restore() {
    if (_frameBuffer) _frameBuffer->restoreFBO();
    restoreViewport();
}

Camera::Viewport Camera::getPartOf(const Size& target) const {
    return {_viewport.left * target.width, _viewport.bottom * target.height, _viewport.width * target.width,
            _viewport.height * target.height};
}

Camera::Viewport Camera::getViewportInPixels() const {
    if (!_frameBuffer) return defaultViewport;
    return getPartOf({static_cast<float>(_frameBuffer->getWidth()), static_cast<float>(_frameBuffer->getHeight())});
}

void Camera::applyViewport() {
    glGetIntegerv(GL_VIEWPORT, _savedViewports.emplace_back().data());
    const Viewport viewport = getViewportInPixels();
    if (viewport.width <= 0 || viewport.height <= 0) return;
    glViewport(static_cast<int>(viewport.left), static_cast<int>(viewport.bottom), static_cast<int>(viewport.width),
               static_cast<int>(viewport.height));
}

void Camera::restoreViewport() {
    if (_savedViewports.empty()) return;
    const auto [left, bottom, width, height] = _savedViewports.back();
    glViewport(left, bottom, width, height);
    _savedViewports.pop_back();
}

void Camera::setBackgroundBrush(CameraBackgroundBrush* brush) {
    _backgroundBrush = brush;
}

void Camera::clearBackground() {
    if (_frameBuffer) {
        _frameBuffer->clearFBO(false);
    } else if (_clearDepthBeforeRender) {
        clearWithDepth({}, GL_DEPTH_BUFFER_BIT);
    }
    if (_backgroundBrush) _backgroundBrush->drawBackground(*this);
}

// --- The scene's list ---

void Camera::setScene(Scene* scene) {
    if (_scene == scene) return;
    if (_scene) _scene->removeCamera(this);
    _scene = scene;
    if (_scene) _scene->addCamera(this);
}

void Camera::onEnter() {
    Node::onEnter();
    setScene(getScene());
}

}  // namespace engine
