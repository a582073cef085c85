#include "actions/Repeat.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "actions/ActionInstant.h"

namespace engine {

/// A leap in time, as an ease or a repeat around this one makes it, may pass billions of runs. The rest are left out.
static constexpr unsigned mostRunsAtOnce = 100'000;

Repeat::Repeat(FiniteTimeAction* action, unsigned times)
    : ActionInterval(action->getDuration() * static_cast<float>(times)),
      _inner(action),
      _count(times),
      _times(times),
      _instant(dynamic_cast<ActionInstant*>(action) != nullptr) {
    // A negative number arrives as a huge one, and what takes no time would run that often in one frame.
    if (times > INT32_MAX && action->getDuration() == 0) _times = 0;
    // Scripts count on an instant action to run once less than they say.
    if (_instant && _times > 0) --_times;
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
    // An ease may swing below 0: that belongs to the first run.
    const float wholeRuns = runs > 0 ? std::floor(runs) : 0;
    const bool isOver = time >= 1 || wholeRuns >= static_cast<float>(_times);
    const unsigned finished = isOver ? _times : static_cast<unsigned>(wholeRuns);
    if (finished > mostRunsAtOnce) _total = std::max(_total, finished - mostRunsAtOnce);
    while (_total < finished) {
        const unsigned run = ++_total;
        _inner.update(1);
        if (_total != run) return;  // A callback has started all anew.
        _inner.stop();
        if (_total < _times) _inner.startWithTarget(_target);
    }
    if (_total < _times && !_instant) _inner.update(runs - wholeRuns);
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
