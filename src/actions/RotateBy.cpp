#include "actions/RotateBy.h"

#include <cmath>

#include "scene/Node.h"

namespace engine {

float shortestTurn(float& start, float end, float turn) {
    start = std::fmod(start, turn);
    const float difference = end - start;
    if (difference > 180) return difference - 360;
    return difference < -180 ? difference + 360 : difference;
}

void RotateBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start = _is3D ? target->getRotation3D() : Vec3(target->getRotationSkewX(), target->getRotationSkewY(), 0);
}

void RotateBy::update(float time) {
    if (!_target) return;
    const Vec3 angles = _start + _delta * time;
    if (_is3D) {
        _target->setRotation3D(angles);
    } else if (angles.x == angles.y && _target->getRotationSkewX() == _target->getRotationSkewY()) {
        _target->setRotation(angles.x);
    } else {
        _target->setRotationSkewX(angles.x);
        _target->setRotationSkewY(angles.y);
    }
}

void RotateTo::startWithTarget(Node* target) {
    RotateBy::startWithTarget(target);
    _delta = {shortestTurn(_start.x, _end.x), shortestTurn(_start.y, _end.y), shortestTurn(_start.z, _end.z)};
}

}  // namespace engine
