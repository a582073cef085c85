#include "actions/SkewBy.h"

#include "actions/RotateBy.h"
#include "scene/Node.h"

namespace engine {

void SkewTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start = {target->getSkewX(), target->getSkewY()};
    // A skew of 180 degrees along x looks like none.
    _delta.x = shortestTurn(_start.x, _end.x, 180);
    _delta.y = shortestTurn(_start.y, _end.y);
}

void SkewTo::update(float time) {
    if (!_target) return;
    _target->setSkewX(_start.x + _delta.x * time);
    _target->setSkewY(_start.y + _delta.y * time);
}

void SkewBy::startWithTarget(Node* target) {
    SkewTo::startWithTarget(target);
    _delta = _skew;
    _end = _start + _delta;
}

}  // namespace engine
