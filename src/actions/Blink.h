#pragma once

#include <cmath>

#include "actions/ActionInterval.h"
#include "scene/Node.h"

namespace engine {

/// Hides and shows a node a number of times and leaves it as it was.
class Blink : public ActionInterval {
public:
    static Blink* create(float duration, int blinks) { return makeAction<Blink>(duration, blinks); }
    /// A negative number counts as none.
    Blink(float duration, int blinks) : ActionInterval(duration), _times(blinks > 0 ? blinks : 0) {}

    Blink* clone() const override { return create(_duration, _times); }
    Blink* reverse() const override { return clone(); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        _wasVisible = target->isVisible();
    }
    void stop() override {
        if (_target) _target->setVisible(_wasVisible);
        ActionInterval::stop();
    }
    void update(float time) override {
        if (!_target || isDone() || _times == 0) return;
        const float slice = 1.0f / static_cast<float>(_times);
        _target->setVisible(std::fmod(time, slice) > slice / 2);
    }

private:
    int _times;
    bool _wasVisible = true;
};

}  // namespace engine
