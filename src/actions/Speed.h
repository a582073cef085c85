#pragma once

#include "actions/ActionInterval.h"
#include "base/RefPtr.h"

namespace engine {

/// Plays an action faster or slower.
class Speed : public Action {
public:
    static Speed* create(ActionInterval* action, float speed) {
        return action ? makeAction<Speed>(action, speed) : nullptr;
    }
    Speed(ActionInterval* action, float speed) : _speed(speed), _inner(action) {}

    float getSpeed() const { return _speed; }
    void setSpeed(float speed) { _speed = speed; }
    ActionInterval* getInnerAction() const { return _inner; }
    void setInnerAction(ActionInterval* action) { _inner = action; }

    Speed* clone() const override { return _inner ? create(_inner->clone(), _speed) : nullptr; }
    Speed* reverse() const override { return _inner ? create(_inner->reverse(), _speed) : nullptr; }
    bool isDone() const override { return !_inner || _inner->isDone(); }
    void startWithTarget(Node* target) override {
        Action::startWithTarget(target);
        if (_inner) _inner->startWithTarget(target);
    }
    void stop() override {
        if (_inner) _inner->stop();
        Action::stop();
    }
    void step(float dt) override {
        if (_inner) _inner->step(dt * _speed);
    }

private:
    float _speed;
    RefPtr<ActionInterval> _inner;
};

}  // namespace engine
