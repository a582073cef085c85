#include "actions/CurveAction.h"

#include <cmath>

#include "math/curves.h"
#include "scene/Node.h"

namespace engine {

void CurveAction::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _startPosition = _previousPosition = target->getPosition();
}

void CurveAction::update(float time) {
    if (!_target) return;
    _startPosition += _target->getPosition() - _previousPosition;
    _previousPosition = _startPosition + offsetAt(time);
    _target->setPosition(_previousPosition);
}

Vec2 JumpBy::offsetAt(float time) const {
    const float jump = std::fmod(time * static_cast<float>(_jumps), 1.0f);
    return {_delta.x * time, _height * 4 * jump * (1 - jump) + _delta.y * time};
}

void JumpTo::startWithTarget(Node* target) {
    JumpBy::startWithTarget(target);
    _delta = _end - _startPosition;
}

Vec2 BezierBy::offsetAt(float t) const {
    return bezierTo(Vec2(), _config.controlPoint1, _config.controlPoint2, _config.endPosition, t);
}

BezierBy* BezierBy::reverse() const {
    const Vec2& end = _config.endPosition;
    return create(_duration, {-end, _config.controlPoint2 - end, _config.controlPoint1 - end});
}

void BezierTo::startWithTarget(Node* target) {
    BezierBy::startWithTarget(target);
    _config = {_places.endPosition - _startPosition, _places.controlPoint1 - _startPosition,
               _places.controlPoint2 - _startPosition};
}

}  // namespace engine
