#include "actions/Repeat.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "actions/ActionInstant.h"

namespace engine {

Repeat::Repeat(FiniteTimeAction* action, unsigned times)
    : ActionInterval(action->getDuration() * static_cast<float>(times)),
      _inner(action),
      _count(times),
      _times(times),
      _instant(dynamic_cast<ActionInstant*>(action) != nullptr) {
    // Scripts count on an instant action to run once less than they say. A negative number arrives as a huge one.
    if (_instant) _times = times == 0 || times > INT32_MAX ? 0 : times - 1;
}

void Repeat::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _total = 0;
    _inner.startWithTarget(target);
}

void Repeat::stop() {
    _inner.stop();
    ActionInterval::stop();
}

void Repeat::update(float time) {
    const float runs = time * static_cast<float>(_times);
    const unsigned finished = time >= 1 ? _times : std::min(static_cast<unsigned>(runs), _times);
    while (_total < finished) {
        _inner.update(1);
        _inner.stop();
        if (++_total < _times) _inner.startWithTarget(_target);
    }
    if (_total < _times && !_instant) _inner.update(runs - std::floor(runs));
}

void RepeatForever::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _inner.startWithTarget(target);
}

void RepeatForever::step(float dt) {
    _inner.step(dt);
    if (!_inner->isDone()) return;
    // The frame's rest belongs to the next run.
    const float duration = _inner->getDuration();
    const float rest = duration > 0 ? std::fmod(_inner->getElapsed() - duration, duration) : 0;
    _inner.startWithTarget(_target);
    _inner.step(0);
    _inner.step(rest);
}

}  // namespace engine
