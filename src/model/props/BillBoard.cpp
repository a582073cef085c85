#include "model/props/BillBoard.h"

#include "base/autoreleased.h"
#include "math/cross.h"
#include "model/nodeIn3D.h"
#include "renderer/Renderer.h"
#include "scene/Director.h"

namespace engine {

BillBoard* BillBoard::create(Mode mode) {
    return autoreleased(new BillBoard(mode), &BillBoard::init);
}

BillBoard* BillBoard::create(const std::string& file, Mode mode) {
    return autoreleased(new BillBoard(mode), [&](BillBoard& board) { return board.initWithFile(file); });
}

BillBoard* BillBoard::createWithTexture(Texture2D* texture, Mode mode) {
    return autoreleased(new BillBoard(mode), [&](BillBoard& board) { return board.initWithTexture(texture); });
}

void BillBoard::setMode(Mode mode) {
    _mode = mode;
    _transformUpdated = true;
}

void BillBoard::setFixAxis(const Vec3& axis) {
    _fixedAxis = axis.getNormalized();
    _transformUpdated = true;
}

void BillBoard::enableCheckBoundingSphereVisible(bool enabled, bool withChildren, float radius) {
    _checksSphere = enabled;
    _checksForChildren = enabled && withChildren;
    _radius = radius;
    _transformUpdated = true;
}

void BillBoard::updateBillboards() {
    _transformUpdated = true;
    Sprite::updateBillboards();
}

// --- Turning ---

/// The anchor point stays where it is, and so do the scales.
void BillBoard::turnTo(const Camera& camera, const Mat4& unturned) {
    const float* eye = camera.getCachedWorldMatrix().m;
    Vec3 anchor(_anchorPointInPoints.x, _anchorPointInPoints.y, 0);
    unturned.transformPoint(&anchor);

    const bool isFixed = _fixedAxis != Vec3::ZERO;
    Vec3 front = _mode == VIEW_PLANE_ORIENTED ? Vec3(eye + 8) : Vec3(eye + 12) - anchor;
    if (front == Vec3::ZERO) front = Vec3(eye + 8);
    front.normalize();
    Vec3 up = isFixed ? _fixedAxis : Vec3(eye + 4).getNormalized();
    Vec3 right = cross(up, front);
    if (right.lengthSquared() < 1e-10f) right = Vec3(eye);  // Seen along its up.
    right.normalize();
    if (isFixed) {
        front = cross(right, up);
    } else {
        up = cross(front, right);
    }

    right *= Vec3(unturned.m).length();
    up *= Vec3(unturned.m + 4).length();
    front *= Vec3(unturned.m + 8).length();
    const Vec3 columns[] = {right, up, front, anchor - right * _anchorPointInPoints.x - up * _anchorPointInPoints.y};
    for (int i = 0; i < 4; ++i) _modelViewTransform.setColumn(i, columns[i].x, columns[i].y, columns[i].z, i == 3);
}

bool BillBoard::isInView(Camera& camera) const {
    Vec3 center(_contentSize.width / 2, _contentSize.height / 2, 0);
    const float radius = _radius < 0 ? center.length() : _radius;
    _modelViewTransform.transformPoint(&center);
    return camera.isSphereVisibleInFrustum(center, radius * largestScale(_modelViewTransform));
}

void BillBoard::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    const bool ready = checkAsyncTextureLoaded();
    if (!_visible) return;
    uint32_t flags = processParentFlags(parentTransform, parentFlags) | flagsIn3D(*this);
    bool onCamera = false;
    if (!visitCameraStep(flags, onCamera)) return;
    onCamera &= !renderer->renderingGlobalEffects;

    Camera* camera = onCamera ? Camera::getVisitingCamera() : nullptr;
    if (camera && (_intensive || _multiCameraMask || (flags & (FLAGS_DIRTY_MASK | FLAGS_CAMERA_CHANGED)))) {
        turnTo(*camera, parentTransform * getNodeToParentTransform());
        flags |= FLAGS_TRANSFORM_DIRTY;
    }
    if (flags & FLAGS_DIRTY_MASK) _trianglesCommand.setTransformChanged();
    updateDepthKeyIn3D(*this, parentFlags);

    const bool checks = camera && _checksSphere && !(flags & (FLAGS_INSIDE_VIEW | FLAGS_OUTSIDE_VIEW));
    const bool inView = !checks || isInView(*camera);
    if (checks && _checksForChildren) flags |= inView ? FLAGS_INSIDE_VIEW : FLAGS_OUTSIDE_VIEW;
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    visitChildren(renderer, flags, onCamera && ready && inView);
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

}  // namespace engine
