#include "actions/ScaleTo.h"

#include "scene/Node.h"

namespace engine {

void ScaleTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start = {target->getScaleX(), target->getScaleY(), target->getScaleZ()};
    _delta = _end - _start;
}

void ScaleTo::update(float time) {
    if (!_target) return;
    _target->setScaleX(_start.x + _delta.x * time);
    _target->setScaleY(_start.y + _delta.y * time);
    _target->setScaleZ(_start.z + _delta.z * time);
}

void ScaleBy::startWithTarget(Node* target) {
    ScaleTo::startWithTarget(target);
    _delta = Vec3(_start.x * _end.x, _start.y * _end.y, _start.z * _end.z) - _start;
}

}  // namespace engine
