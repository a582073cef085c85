#include "model/animation/Animate3D.h"

#include <cfloat>
#include <cmath>

#include "model/Sprite3D.h"

namespace engine {

Animate3D* Animate3D::createWithRange(Animation3D* animation, float fromTime, float duration) {
    if (!animation) return nullptr;
    return makeAction<Animate3D>(animation, animation->getRange(fromTime, duration > 0 ? duration : -1));
}

Animate3D* Animate3D::createWithFrames(Animation3D* animation, int startFrame, int endFrame, float frameRate) {
    if (!animation) return nullptr;
    return makeAction<Animate3D>(animation, animation->getFrameRange(startFrame, endFrame, frameRate));
}

Animate3D::Animate3D(Animation3D* animation, Animation3D::Range range) : ActionInterval(range.length()), _range(range) {
    _layer.owner = getObjectId();
    _layer.animation = animation;
}

void Animate3D::setWeight(float weight) {
    _layer.weight = std::abs(weight);
}

void Animate3D::setSpeed(float speed) {
    if (!std::isfinite(speed)) return;
    _speed = speed;
    setDurationAboveZero(_range.length() / std::max(std::abs(speed), FLT_EPSILON));
}

Animate3D* Animate3D::clone() const {
    auto* copy = makeAction<Animate3D>(_layer.animation, _range);
    copy->setSubBoneRoot(_layer.root);
    copy->setWeight(_layer.weight);
    copy->setSpeed(_speed);
    return copy;
}

Animate3D* Animate3D::reverse() const {
    Animate3D* copy = clone();
    copy->setSpeed(-_speed);
    return copy;
}

void Animate3D::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _model = dynamic_cast<Sprite3D*>(target);
}

void Animate3D::stop() {
    if (_model) _model->endLayer(_layer.owner);
    _model = nullptr;
    ActionInterval::stop();
}

void Animate3D::update(float time) {
    if (!_model) return;
    _layer.time = _range.start + _range.length() * (_speed < 0 ? 1 - time : time);
    _model->showLayer(_layer);
}

}  // namespace engine
