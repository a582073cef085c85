#include "actions/ActionCamera.h"

#include <cmath>
#include <numbers>

#include "actions/ReverseTime.h"
#include "scene/Node.h"

namespace engine {

static constexpr float pi = std::numbers::pi_v<float>;
static constexpr float degree = pi / 180;

void ActionCamera::setEye(const Vec3& eye) {
    _eye = eye;
    applyLookAt();
}
void ActionCamera::setCenter(const Vec3& center) {
    _center = center;
    applyLookAt();
}
void ActionCamera::setUp(const Vec3& up) {
    _up = up;
    applyLookAt();
}

void ActionCamera::restore() {
    _center = {};
    _eye = {0, 0, FLT_EPSILON};
    _up = {0, 1, 0};
}

/// It plays this very action, since a copy wouldn't have its eye.
ActionInterval* ActionCamera::reverse() const {
    return makeAction<ReverseTime>(const_cast<ActionCamera*>(this));
}

void ActionCamera::applyLookAt() {
    if (!_target) return;
    const Vec2 anchor = _target->getAnchorPointInPoints();
    Mat4 view, toAnchor, fromAnchor;
    Mat4::createLookAt(_eye, _center, _up, &view);
    Mat4::createTranslation(anchor.x, anchor.y, 0, &toAnchor);
    Mat4::createTranslation(-anchor.x, -anchor.y, 0, &fromAnchor);
    const Mat4 transform = toAnchor * view * fromAnchor;
    _target->setAdditionalTransform(&transform);
}

Vec3 OrbitCamera::computeSphericalCoordinates() const {
    const Vec3 eye = _eye - _center;
    const auto aboveZero = [](float length) { return length == 0 ? FLT_EPSILON : length; };
    const float radius = aboveZero(eye.length());
    const float azimuth = std::asin(eye.y / aboveZero(std::hypot(eye.x, eye.y)));
    return {radius / FLT_EPSILON, std::acos(eye.z / radius), eye.x < 0 ? pi - azimuth : azimuth};
}

void OrbitCamera::startWithTarget(Node* target) {
    ActionCamera::startWithTarget(target);
    const Vec3 present = computeSphericalCoordinates();
    if (std::isnan(_radius.from)) _radius.from = present.x;
    if (std::isnan(_zenith.from)) _zenith.from = present.y / degree;
    if (std::isnan(_azimuth.from)) _azimuth.from = present.z / degree;
}

void OrbitCamera::update(float time) {
    const float zenith = _zenith.at(time) * degree, azimuth = _azimuth.at(time) * degree;
    const Vec3 direction(std::sin(zenith) * std::cos(azimuth), std::sin(zenith) * std::sin(azimuth), std::cos(zenith));
    setEye(_center + direction * (_radius.at(time) * FLT_EPSILON));
}

}  // namespace engine
