#include "actions/MoveBy.h"

#include <cfloat>

#include "scene/Node.h"

namespace engine {

void MoveBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _startPosition = _previousPosition = target->getPosition3D();
}

void MoveBy::update(float time) {
    if (!_target) return;
    _startPosition += _target->getPosition3D() - _previousPosition;
    _previousPosition = _startPosition + _delta * time;
    _target->setPosition3D(_previousPosition);
}

void MoveTo::setEndPos(const Vec3& position) {
    if (!_target) return;
    _endPosition = position;
    _retarget = true;
}

void MoveTo::startWithTarget(Node* target) {
    MoveBy::startWithTarget(target);
    _delta = _endPosition - target->getPosition3D();
}

void MoveTo::update(float time) {
    if (_target && _retarget) {
        _retarget = false;
        const float remaining = _duration - _duration * time;
        if (remaining > FLT_EPSILON) {
            const Vec3 moved = _target->getPosition3D() - _previousPosition;
            _delta = (_endPosition - _target->getPosition3D()) * (_duration / remaining);
            _startPosition = _endPosition - _delta;
            // The base adds what others moved the node by; that is in the new start already.
            _previousPosition += moved;
        }
    }
    MoveBy::update(time);
}

}  // namespace engine
