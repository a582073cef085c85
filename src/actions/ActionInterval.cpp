#include "actions/ActionInterval.h"

#include <algorithm>
#include <cfloat>

namespace engine {

ActionInterval::ActionInterval(float duration) {
    setDurationAboveZero(duration);
}

void ActionInterval::setDurationAboveZero(float duration) {
    _duration = duration == 0 ? FLT_EPSILON : duration;
}

void ActionInterval::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    _elapsed = 0;
    _firstTick = true;
}

void ActionInterval::step(float dt) {
    _elapsed = _firstTick ? 0 : _elapsed + dt;
    _firstTick = false;
    const float time = _elapsed / std::max(FLT_EPSILON, _duration);
    // What is not a number counts as the end.
    update(time <= 1 ? std::max(time, 0.0f) : 1.0f);
}

}  // namespace engine
