#include "scene/Node.h"

#include <algorithm>
#include <cmath>

#include "base/Scheduler.h"
#include "base/autoreleased.h"
#include "math/AffineTransform.h"
#include "math/angles.h"
#include "renderer/programs/GLProgramState.h"
#include "scene/ActionManager.h"
#include "scene/Camera.h"
#include "scene/ComponentContainer.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "scene/ScriptEngineManager.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListener.h"
#include "scene/events/Touch.h"

namespace engine {

// Fields and transforms. Children: NodeChildren.cpp; life in a scene: NodeLifecycle.cpp; colour: NodeColor.cpp.

static float radians(float degrees) {
    return degrees * radiansPerDegree;
}

Node::Node() : _director(Director::getInstance()), _hashOfName(std::hash<std::string>{}({})) {
    _scheduler = _director->getScheduler();
    _actionManager = _director->getActionManager();
    _eventDispatcher = _director->getEventDispatcher();
    _scripted = ScriptEngineManager::getInstance()->getScriptEngine();
}

Node* Node::create() {
    return autoreleased(new Node, &Node::init);
}

std::string Node::getDescription() const {
    return "<Node | Tag = " + std::to_string(_tag);
}

// --- Position, rotation, scale ---

void Node::setPosition(float x, float y) {
    _usingNormalizedPosition = false;
    if (_position.x == x && _position.y == y) return;
    _position = {x, y};
    markTransformDirty();
}

void Node::setPosition3D(const Vec3& position) {
    setPositionZ(position.z);
    setPosition(position.x, position.y);
}

void Node::setPositionZ(float z) {
    if (_positionZ == z) return;
    _positionZ = z;
    markTransformDirty();
}

void Node::setNormalizedPosition(const Vec2& position) {
    if (_usingNormalizedPosition && _normalizedPosition.equals(position)) return;
    _normalizedPosition = position;
    _usingNormalizedPosition = _normalizedPositionDirty = true;
    markTransformDirty();
}

void Node::setScaleX(float scale) {
    if (_scaleX == scale) return;
    _scaleX = scale;
    markTransformDirty();
}

void Node::setScaleY(float scale) {
    if (_scaleY == scale) return;
    _scaleY = scale;
    markTransformDirty();
}

void Node::setScaleZ(float scale) {
    if (_scaleZ == scale) return;
    _scaleZ = scale;
    markTransformDirty();
}

void Node::setScale(float scale) {
    if (_scaleX == scale && _scaleY == scale && _scaleZ == scale) return;
    _scaleX = _scaleY = _scaleZ = scale;
    markTransformDirty();
}

void Node::setScale(float x, float y) {
    if (_scaleX == x && _scaleY == y) return;
    _scaleX = x;
    _scaleY = y;
    markTransformDirty();
}

void Node::setSkewX(float angle) {
    if (_skewX == angle) return;
    _skewX = angle;
    markTransformDirty();
}

void Node::setSkewY(float angle) {
    if (_skewY == angle) return;
    _skewY = angle;
    markTransformDirty();
}

void Node::setRotation(float angle) {
    if (_rotationZ_X == angle) return;
    _rotationZ_X = _rotationZ_Y = angle;
    markTransformDirty();
    updateRotationQuat();
}

void Node::setRotationSkewX(float angle) {
    if (_rotationZ_X == angle) return;
    _rotationZ_X = angle;
    markTransformDirty();
    updateRotationQuat();
}

void Node::setRotationSkewY(float angle) {
    if (_rotationZ_Y == angle) return;
    _rotationZ_Y = angle;
    markTransformDirty();
    updateRotationQuat();
}

bool Node::storeRotation3D(const Vec3& angles) {
    if (_rotationX == angles.x && _rotationY == angles.y && _rotationZ_X == -angles.z) return false;
    _rotationX = angles.x;
    _rotationY = angles.y;
    _rotationZ_X = _rotationZ_Y = -angles.z;
    markTransformDirty();
    return true;
}

void Node::setRotation3D(const Vec3& angles) {
    if (storeRotation3D(angles)) updateRotationQuat();
}

void Node::setRotation3DOld(const Vec3& angles) {
    if (storeRotation3D(angles)) updateRotationQuat(-1);
}

void Node::setRotationQuat(const Quaternion& rotation) {
    _rotationQuat = rotation;
    updateRotation3D();
    markTransformDirty();
}

void Node::updateRotationQuat(float order) {
    struct HalfAngle {
        explicit HalfAngle(float degrees) {
            if (degrees == 0) return;  // Most nodes only turn about z.
            cosine = std::cos(degrees * 0.5f * radiansPerDegree);
            sine = std::sin(degrees * 0.5f * radiansPerDegree);
        }
        float cosine = 1, sine = 0;
    };
    const HalfAngle x(_rotationX), y(_rotationY), z(_rotationZ_X == _rotationZ_Y ? -_rotationZ_X : 0);
    _rotationQuat = {x.sine * y.cosine * z.cosine + order * x.cosine * y.sine * z.sine,
                     x.cosine * y.sine * z.cosine - order * x.sine * y.cosine * z.sine,
                     x.cosine * y.cosine * z.sine - x.sine * y.sine * z.cosine,
                     x.cosine * y.cosine * z.cosine + x.sine * y.sine * z.sine};
}

void Node::updateRotation3D() {
    const float x = _rotationQuat.x, y = _rotationQuat.y, z = _rotationQuat.z, w = _rotationQuat.w;
    const float t = -2 * (y * z - x * w);
    if (std::fabs(t) > 0.99989998f) {
        _rotationX = static_cast<float>(t * M_PI_2) * degreesPerRadian;
        _rotationY = std::atan2(w * y - x * z, 0.5f - y * y - z * z) * degreesPerRadian;
        _rotationZ_X = _rotationZ_Y = -0.0f;
        return;
    }
    _rotationX = std::asin(std::clamp(t, -1.0f, 1.0f)) * degreesPerRadian;
    _rotationY = std::atan2(w * y + x * z, 0.5f - x * x - y * y) * degreesPerRadian;
    _rotationZ_X = _rotationZ_Y = -(std::atan2(w * z + x * y, 0.5f - x * x - z * z) * degreesPerRadian);
}

void Node::setAnchorPoint(const Vec2& point) {
    if (_anchorPoint.equals(point)) return;
    _anchorPoint = point;
    _anchorPointInPoints = {_contentSize.width * point.x, _contentSize.height * point.y};
    markTransformDirty();
}

void Node::setContentSize(const Size& size) {
    if (_contentSize.equals(size)) return;
    _contentSize = size;
    _anchorPointInPoints = {size.width * _anchorPoint.x, size.height * _anchorPoint.y};
    _contentSizeDirty = true;
    markTransformDirty();
}

void Node::ignoreAnchorPointForPosition(bool ignore) {
    if (_ignoreAnchorPointForPosition == ignore) return;
    _ignoreAnchorPointForPosition = ignore;
    markTransformDirty();
}

void Node::setVisible(bool visible) {
    if (_visible == visible) return;
    _visible = visible;
    if (visible) markTransformDirty();
}

bool Node::isVisibleInHierarchy() const {
    for (const Node* node = this; node; node = node->_parent) {
        if (!node->isVisible()) return false;
    }
    return true;
}

// --- Names, user data, shader ---

void Node::setName(const std::string& name) {
    _name = name;
    _hashOfName = std::hash<std::string>{}(name);
}

void Node::setGLProgramState(GLProgramState* state) {
    _glProgramState = state;
}

void Node::setGLProgram(GLProgram* program) {
    if (_glProgramState && _glProgramState->getGLProgram() == program) return;
    _glProgramState = GLProgramState::getOrCreateWithGLProgram(program);
}

GLProgram* Node::getGLProgram() const {
    return _glProgramState ? _glProgramState->getGLProgram() : nullptr;
}

// --- Local transform ---

const Mat4& Node::getNodeToParentTransform() const {
    if (!_transformDirty) return _transform;
    const Vec2 origin = _ignoreAnchorPointForPosition ? _position + _anchorPointInPoints : _position;
    if (_skewX != 0 || _skewY != 0) {
        composeSkewed(origin);
    } else if (_rotationQuat.x != 0 || _rotationQuat.y != 0 || _rotationZ_X != _rotationZ_Y) {
        composeTurned(origin);
    } else {
        composeFlat(origin);
    }
    if (_useAdditionalTransform) _transform = _transform * *_additionalTransform;
    _transformDirty = false;
    return _transform;
}

/// The usual case, turned about z at most: composeTurned without the terms that are 0.
void Node::composeFlat(const Vec2& origin) const {
    const float z2 = _rotationQuat.z + _rotationQuat.z;
    const float cosine = 1 - _rotationQuat.z * z2, sine = _rotationQuat.w * z2, minusSine = 0 - sine;
    const float anchorX = _anchorPointInPoints.x * _scaleX, anchorY = _anchorPointInPoints.y * _scaleY;
    const float x = origin.x - (cosine * anchorX + minusSine * anchorY);
    const float y = origin.y - (sine * anchorX + cosine * anchorY);
    _transform.setColumn(0, cosine * _scaleX, sine * _scaleX, 0, 0);
    _transform.setColumn(1, minusSine * _scaleY, cosine * _scaleY, 0, 0);
    _transform.setColumn(2, 0, 0, _scaleZ, 0);
    _transform.setColumn(3, x, y, _positionZ, 1);
}

void Node::composeTurned(const Vec2& origin) const {
    Mat4& t = _transform;
    Mat4::createRotation(_rotationQuat, &t);
    if (_rotationZ_X != _rotationZ_Y) {
        const float cosX = std::cos(radians(_rotationZ_X)), sinX = std::sin(-radians(_rotationZ_X));
        const float cosY = std::cos(radians(_rotationZ_Y)), sinY = std::sin(-radians(_rotationZ_Y));
        for (int column = 0; column < 12; column += 4) {
            const float first = t.m[column], second = t.m[column + 1];
            t.m[column] = cosY * first - sinX * second;
            t.m[column + 1] = sinY * first + cosX * second;
        }
    }
    const float anchorX = _anchorPointInPoints.x * _scaleX, anchorY = _anchorPointInPoints.y * _scaleY;
    t.m[12] = origin.x - (t.m[0] * anchorX + t.m[4] * anchorY);
    t.m[13] = origin.y - (t.m[1] * anchorX + t.m[5] * anchorY);
    t.m[14] = _positionZ - (t.m[2] * anchorX + t.m[6] * anchorY);
    for (int row = 0; row < 3; ++row) {
        t.m[row] *= _scaleX;
        t.m[row + 4] *= _scaleY;
        t.m[row + 8] *= _scaleZ;
    }
}

void Node::composeSkewed(const Vec2& origin) const {
    Mat4& t = _transform;
    const float anchorX = _anchorPointInPoints.x * _scaleX, anchorY = _anchorPointInPoints.y * _scaleY;
    const float cosX = std::cos(radians(_rotationZ_X)), sinX = std::sin(-radians(_rotationZ_X));
    const float cosY = std::cos(radians(_rotationZ_Y)), sinY = std::sin(-radians(_rotationZ_Y));
    t = Mat4(cosY * _scaleX, -sinX * _scaleY, 0, origin.x, sinY * _scaleX, cosX * _scaleY, 0, origin.y,  //
             0, 0, _scaleZ, _positionZ, 0, 0, 0, 1);
    if (!_ignoreAnchorPointForPosition) t.translate(anchorX, anchorY, 0);
    Mat4 rotation;
    if (_rotationY != 0) {
        Mat4::createRotationY(radians(_rotationY), &rotation);
        t = t * rotation;
    }
    if (_rotationX != 0) {
        Mat4::createRotationX(radians(_rotationX), &rotation);
        t = t * rotation;
    }
    if (!_ignoreAnchorPointForPosition) t.translate(-anchorX, -anchorY, 0);
    Mat4 skew;
    skew.m[1] = std::tan(radians(_skewY));
    skew.m[4] = std::tan(radians(_skewX));
    t = t * skew;
    t.translate(-_anchorPointInPoints.x, -_anchorPointInPoints.y, 0);
}

void Node::setNodeToParentTransform(const Mat4& transform) {
    _transform = transform;
    _transformDirty = false;
    _inverseDirty = _transformUpdated = true;
}

void Node::setNodeToParentTransformByDecompose(const Mat4& transform) {
    Vec3 scale, translation;
    Quaternion rotation;
    transform.decompose(&scale, &rotation, &translation);
    setPosition3D(translation);
    setRotationQuat(rotation);
    setScaleX(scale.x);
    setScaleY(scale.y);
    setScaleZ(scale.z);
}

void Node::setAdditionalTransform(const Mat4* transform) {
    _useAdditionalTransform = transform != nullptr;
    if (transform && _additionalTransform) {
        *_additionalTransform = *transform;
    } else if (transform) {
        _additionalTransform = std::make_unique<Mat4>(*transform);
    }
    markTransformDirty();
}

void Node::setAdditionalTransform(const AffineTransform* transform) {
    if (!transform) return setAdditionalTransform(static_cast<const Mat4*>(nullptr));
    const Mat4 matrix = toMat4(*transform);
    setAdditionalTransform(&matrix);
}

const Mat4& Node::getParentToNodeTransform() const {
    if (_inverseDirty) {
        if (!_inverse) _inverse = std::make_unique<Mat4>();
        *_inverse = getNodeToParentTransform().getInversed();
        _inverseDirty = false;
    }
    return *_inverse;
}

Mat4 Node::getNodeToParentTransform(const Node* ancestor) const {
    Mat4 result = getNodeToParentTransform();
    for (const Node* node = _parent; node && node != ancestor; node = node->_parent) {
        result = node->getNodeToParentTransform() * result;
    }
    return result;
}

Mat4 Node::getNodeToWorldTransform() const {
    bool dirty = false;
    for (const Node* node = this; node && !node->isPendingDelete() && !dirty; node = node->_parent) {
        // Visits pass by what is hidden, and by what only other cameras see.
        dirty = node->_transformUpdated || node->_contentSizeDirty || !node->_visible || node->_missedTransformUpdate;
    }
    // Nothing moved since the last visit: its result still holds.
    if (!dirty) return _modelViewTransform;
    if (!_parent || _parent->isPendingDelete()) return getNodeToParentTransform();
    return _parent->getNodeToWorldTransform() * getNodeToParentTransform();
}

Mat4 Node::getWorldToNodeTransform() const {
    return getNodeToWorldTransform().getInversed();
}

AffineTransform Node::getNodeToParentAffineTransform() const {
    return toAffineTransform(getNodeToParentTransform());
}

AffineTransform Node::getNodeToParentAffineTransform(const Node* ancestor) const {
    AffineTransform result = getNodeToParentAffineTransform();
    for (const Node* node = _parent; node && node != ancestor; node = node->_parent) {
        result = AffineTransformConcat(result, node->getNodeToParentAffineTransform());
    }
    return result;
}

AffineTransform Node::getParentToNodeAffineTransform() const {
    return toAffineTransform(getParentToNodeTransform());
}

AffineTransform Node::getNodeToWorldAffineTransform() const {
    return getNodeToParentAffineTransform(nullptr);
}

AffineTransform Node::getWorldToNodeAffineTransform() const {
    return AffineTransformInvert(getNodeToWorldAffineTransform());
}

// --- Points and boxes ---

static Vec3 transformed(const Mat4& matrix, const Vec3& point) {
    Vec3 result;
    matrix.transformVector(point.x, point.y, point.z, 1, &result);
    return result;
}

static Vec2 transformed(const Mat4& matrix, const Vec2& point) {
    const Vec3 result = transformed(matrix, Vec3(point.x, point.y, 0));
    return {result.x, result.y};
}

Vec2 Node::convertToNodeSpace(const Vec2& world) const {
    return transformed(getWorldToNodeTransform(), world);
}
Vec2 Node::convertToWorldSpace(const Vec2& local) const {
    return transformed(getNodeToWorldTransform(), local);
}
Vec2 Node::convertToNodeSpaceAR(const Vec2& world) const {
    return convertToNodeSpace(world) - _anchorPointInPoints;
}
Vec2 Node::convertToWorldSpaceAR(const Vec2& local) const {
    return convertToWorldSpace(local + _anchorPointInPoints);
}
Vec2 Node::convertToWindowSpace(const Vec2& local) const {
    return _director->convertToUI(convertToWorldSpace(local));
}
Vec2 Node::convertTouchToNodeSpace(const Touch* touch) const {
    return convertToNodeSpace(touch->getLocation());
}
Vec2 Node::convertTouchToNodeSpaceAR(const Touch* touch) const {
    return convertToNodeSpaceAR(touch->getLocation());
}
Vec3 Node::convertToNodeSpace3D(const Vec3& world) const {
    return transformed(getWorldToNodeTransform(), world);
}
Vec3 Node::convertToWorldSpace3D(const Vec3& local) const {
    return transformed(getNodeToWorldTransform(), local);
}

Rect Node::getBoundingBox() const {
    return RectApplyAffineTransform({0, 0, _contentSize.width, _contentSize.height}, getNodeToParentAffineTransform());
}

Rect Node::getViewBoundingBox() const {
    const Mat4& matrix = _modelViewTransform;
    const float* m = matrix.m;
    const Vec2 origin = transformed(matrix, Vec2(0, 0));
    if (m[1] == 0 && m[2] == 0 && m[4] == 0 && m[6] == 0 && m[8] == 0 && m[9] == 0) {
        const float width = _contentSize.width * m[0], height = _contentSize.height * m[5];
        return {width > 0 ? origin.x : origin.x + width, height > 0 ? origin.y : origin.y + height, std::fabs(width),
                std::fabs(height)};
    }
    Vec2 low = origin, high = origin;
    for (const Vec2& corner :
         {Vec2(_contentSize.width, 0), Vec2(_contentSize.width, _contentSize.height), Vec2(0, _contentSize.height)}) {
        const Vec2 point = transformed(matrix, corner);
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Node::updateTransform() {
    for (Node* child : _children) child->updateTransform();
}

void Node::updateBillboards() {
    for (Node* child : _children) child->updateBillboards();
}

// --- Cameras ---

void Node::setCameraMask(unsigned short mask, bool applyChildren) {
    if (_cameraMask != mask) _transformUpdated = true;
    _cameraMask = mask;
    const unsigned counted = mask & 0x1ff;
    _multiCameraMask = (counted & (counted - 1)) != 0;
    if (!applyChildren) return;
    for (Node* child : _children) child->setCameraMask(mask, true);
}

void Node::setAutoChildCameraMask(bool automatic) {
    _autoChildCameraMask = automatic;
    setCameraMask(_cameraMask, true);
}

void Node::setCameraDepthKey(uint32_t key, bool recursive) {
    _cameraDepthKey = key;
    if (!recursive) return;
    for (Node* child : _children) child->setCameraDepthKey(key, true);
}

void Node::setIsNoDepthTest(bool noDepthTest, bool recursive) {
    _noDepthTest = noDepthTest;
    if (!recursive) return;
    for (Node* child : _children) child->setIsNoDepthTest(noDepthTest, true);
}

}  // namespace engine
