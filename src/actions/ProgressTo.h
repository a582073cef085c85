#pragma once

#include "actions/ActionInterval.h"
#include "drawing/ProgressTimer.h"

namespace engine {

/// Leads a progress timer from one percentage to another; leaves other nodes alone.
class ProgressFromTo : public ActionInterval {
public:
    static ProgressFromTo* create(float duration, float from, float to) {
        return makeAction<ProgressFromTo>(duration, from, to);
    }
    ProgressFromTo(float duration, float from, float to) : ActionInterval(duration), _from(from), _to(to) {}

    ProgressFromTo* clone() const override { return create(_duration, _from, _to); }
    ProgressFromTo* reverse() const override { return create(_duration, _to, _from); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        _timer = dynamic_cast<ProgressTimer*>(target);
    }
    void stop() override {
        _timer = nullptr;
        ActionInterval::stop();
    }
    void update(float time) override {
        if (_timer) _timer->setPercentage((_to - _from) * time + _from);
    }

protected:
    float _from;
    float _to;
    ProgressTimer* _timer = nullptr;  // The target, while there is one.
};

/// From whatever the timer shows when the action starts.
class ProgressTo : public ProgressFromTo {
public:
    static ProgressTo* create(float duration, float to) { return makeAction<ProgressTo>(duration, to); }
    ProgressTo(float duration, float to) : ProgressFromTo(duration, 0, to) {}

    ProgressTo* clone() const override { return create(_duration, _to); }
    ProgressTo* reverse() const override { return nullptr; }
    void startWithTarget(Node* target) override {
        ProgressFromTo::startWithTarget(target);
        if (_timer) _from = _timer->getPercentage();
    }
};

}  // namespace engine
