#include "actions/Animate.h"

#include <cmath>

#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "sprites/Animation.h"
#include "sprites/Sprite.h"

namespace engine {

Animate* Animate::create(Animation* animation) {
    return animation ? makeAction<Animate>(animation) : nullptr;
}

Animate::Animate(Animation* animation) : ActionInterval(0) {
    setAnimation(animation);
}

void Animate::setAnimation(Animation* animation) {
    if (!animation) return;
    _animation = animation;
    setDurationAboveZero(animation->getDuration() * static_cast<float>(animation->getLoops()));
    _nextFrame = 0;
    _begins.clear();
    float units = 0;
    for (const AnimationFrame* frame : animation->getFrames()) {
        _begins.push_back(units / animation->getTotalDelayUnits());
        units += frame->getDelayUnits();
    }
}

Animate::~Animate() = default;

Animate* Animate::clone() const {
    return create(_animation->clone());
}

Animate* Animate::reverse() const {
    Vector<AnimationFrame*> frames;
    const auto& all = _animation->getFrames();
    for (ssize_t i = all.size(); i-- > 0;) frames.pushBack(all.at(i)->clone());
    Animation* reversed = Animation::create(frames, _animation->getDelayPerUnit(), _animation->getLoops());
    reversed->setRestoreOriginalFrame(_animation->getRestoreOriginalFrame());
    return create(reversed);
}

void Animate::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _sprite = dynamic_cast<Sprite*>(target);
    _frameBefore = _sprite && _animation->getRestoreOriginalFrame() ? _sprite->getSpriteFrame() : nullptr;
    _nextFrame = 0;
    _loop = 0;
}

void Animate::stop() {
    if (_sprite && _frameBefore) _sprite->setSpriteFrame(_frameBefore);
    _sprite = nullptr;
    ActionInterval::stop();
}

void Animate::update(float time) {
    if (time < 0) return;  // An ease has swung back beyond the start.
    // The last loop ends on its last frame.
    if (time < 1) {
        time *= static_cast<float>(_animation->getLoops());
        const auto loop = static_cast<unsigned>(time);
        if (loop > _loop) _nextFrame = 0;
        _loop = loop;
        time -= static_cast<float>(loop);
    }
    while (_sprite && _nextFrame < _begins.size() && time >= _begins[_nextFrame]) showFrame(_nextFrame++);
}

void Animate::showFrame(size_t index) {
    const AnimationFrame& frame = *_animation->getFrames().at(static_cast<ssize_t>(index));
    _sprite->setSpriteFrame(frame.getSpriteFrame());
    if (frame.getUserInfo().empty()) return;
    FrameDisplayed shown{_target, &frame.getUserInfo()};
    Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(frameDisplayed, &shown);
}

}  // namespace engine
