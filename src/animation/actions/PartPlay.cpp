#include "animation/actions/PartPlay.h"

#include <cmath>
#include <utility>

#include "animation/actions/RepeatForeverEx.h"
#include "scene/Director.h"

namespace engine::extension {

static RepeatForeverEx* asLoop(Action* action) {
    return dynamic_cast<RepeatForeverEx*>(action);
}

static FiniteTimeAction* looped(FiniteTimeAction* action) {
    return asLoop(action) ? action : RepeatForeverEx::create(action);
}

/// A state that takes no time, and that a script starts again at its end, would keep the frame from ending.
static constexpr int mostPlaysInAFrame = 8;

PartPlay::PartPlay(const FiniteTimeAction& action, bool loop, float speed, const PartPlay* earlier)
    : _inner(loop ? looped(action.clone()) : action.clone()),
      _speed(std::fabs(speed - 1) > 1e-6f ? speed : 1),
      _frame(Director::getInstance()->getTotalFrames()),
      _playsBefore(earlier ? (earlier->_frame == _frame ? earlier->_playsBefore : 0) + earlier->_hasBegun : 0),
      _waitsAFrame(_playsBefore >= mostPlaysInAFrame) {}

void PartPlay::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    _inner.startWithTarget(target);
}

void PartPlay::stop() {
    _inner.stop();
    Action::stop();
}

void PartPlay::retire() {
    _isStopped = true;
    if (RepeatForeverEx* loop = asLoop(_inner.get())) loop->endWithThisRound();
}

void PartPlay::setAwaited(bool isAwaited) {
    _isAwaited = isAwaited;
    _hasEnded = false;
}

void PartPlay::step(float dt) {
    if (!std::exchange(_waitsAFrame, false)) advance(dt);
}

void PartPlay::advance(float dt) {
    _waitsAFrame = false;
    _hasBegun = true;
    _inner.step(dt * _speed);
}

void PartPlay::update(float progress) {
    _hasBegun = true;
    if (RepeatForeverEx* loop = asLoop(_inner.get())) return loop->updateInner(progress);
    _inner.update(progress);
}

}  // namespace engine::extension
