#include "base/Timer.h"

#include <algorithm>

#include "base/Scheduler.h"

namespace engine {

// Shorter intervals trigger once an update: there is no use in catching up on several a frame.
static constexpr float longestUncompensatedInterval = 0.009f;
// After a leap in time no more are caught up on. Of a far longer time, a float couldn't even count one interval off.
static constexpr float mostLostTriggers = 10'000;

void Timer::setupTimerWithInterval(float interval, uint32_t repeat, float delay) {
    _started = false;
    _interval = interval;
    _repeat = repeat;
    _delay = delay;
    _delayed = delay > 0;
}

void Timer::cancel() {
    if (_scheduler) _scheduler->removeTimer(this);
}

/// False when that was the last trigger.
bool Timer::triggerOnce(float time) {
    trigger(time);
    _elapsed -= time;
    ++_timesExecuted;
    if (!isScheduled()) return false;
    if (_repeat == repeatForever || _timesExecuted <= _repeat) return true;
    cancel();
    return false;
}

void Timer::update(float dt) {
    // The frame in which a timer is scheduled doesn't count.
    if (!_started) {
        _started = true;
        _elapsed = 0;
        _timesExecuted = 0;
        return;
    }
    _elapsed += _timeScale != 1.0f ? dt * _timeScale : dt;

    if (_delayed) {
        if (_delay > _elapsed) return;
        _delayed = false;
        if (!triggerOnce(_delay)) return;
    }

    const bool compensate = _compensateLostTrigger && _interval > longestUncompensatedInterval;
    if (compensate) _elapsed = std::min(_elapsed, _interval * mostLostTriggers);
    const float step = compensate ? _interval : _elapsed;
    while (_elapsed >= step) {
        if (!triggerOnce(step) || _elapsed <= 0) return;
    }
}

}  // namespace engine
