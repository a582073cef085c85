#pragma once

#include "base/Ref.h"

namespace engine {

class Scheduler;

/// Triggers every interval, after an optional delay, and catches up on the intervals that a long frame covered.
class Timer : public Ref {
public:
    static constexpr uint32_t repeatForever = 0xFFFFFFFE;

    /// Seconds; the timer triggers `repeat` times more after its first trigger.
    void setupTimerWithInterval(float interval, uint32_t repeat, float delay);
    void update(float dt);

    virtual void trigger(float time) = 0;
    /// Takes the timer out of its scheduler. It never triggers again, even when it is being run.
    virtual void cancel();

    bool isScheduled() const { return _scheduler != nullptr; }
    float getInterval() const { return _interval; }
    void setInterval(float interval) { _interval = interval; }
    float getTimeScale() const { return _timeScale; }
    void setTimeScale(float scale) { _timeScale = scale; }
    /// On: the scheduler's time scale doesn't count, only the timer's own.
    bool isNoTimeScale() const { return _noTimeScale; }
    void setNoTimeScale(bool noTimeScale) { _noTimeScale = noTimeScale; }
    /// Off: at most one trigger an update, with all the time since the last one.
    bool isCompensatingLostTrigger() const { return _compensateLostTrigger; }
    void setCompensateLostTrigger(bool compensate) { _compensateLostTrigger = compensate; }

protected:
    Timer() = default;

    // Both are the scheduler's to set, and null while the timer isn't in one.
    Scheduler* _scheduler = nullptr;
    void* _target = nullptr;

private:
    friend class Scheduler;

    bool triggerOnce(float time);

    float _elapsed = 0;
    float _interval = 0;
    float _delay = 0;
    float _timeScale = 1.0f;
    uint32_t _repeat = 0;
    uint32_t _timesExecuted = 0;
    bool _started = false;
    bool _delayed = false;
    bool _noTimeScale = false;
    bool _compensateLostTrigger = true;
};

}  // namespace engine
