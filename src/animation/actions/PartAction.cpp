#include "animation/actions/PartAction.h"

#include <cmath>
#include <utility>

#include "animation/actions/RepeatForeverEx.h"

namespace engine::extension {

static RepeatForeverEx* asLoop(Action* action) {
    return dynamic_cast<RepeatForeverEx*>(action);
}

static FiniteTimeAction* looped(FiniteTimeAction* action) {
    return asLoop(action) ? action : RepeatForeverEx::create(action);
}

PartAction::PartAction(const FiniteTimeAction& action, bool loop, float speed)
    : _inner(loop ? looped(action.clone()) : action.clone()), _speed(std::fabs(speed - 1) > 1e-6f ? speed : 1) {}

void PartAction::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    _inner.startWithTarget(target);
}

void PartAction::stop() {
    _inner.stop();
    Action::stop();
}

void PartAction::retire() {
    if (RepeatForeverEx* loop = asLoop(_inner.get())) loop->endWithThisRound();
}

void PartAction::step(float dt) {
    if (!std::exchange(_waits, false)) advance(dt);
}

void PartAction::advance(float dt) {
    _waits = false;
    _hasBegun = true;
    _inner.step(dt * _speed);
}

void PartAction::update(float progress) {
    _hasBegun = true;
    if (RepeatForeverEx* loop = asLoop(_inner.get())) return loop->updateInner(progress);
    _inner.update(progress);
}

}  // namespace engine::extension
