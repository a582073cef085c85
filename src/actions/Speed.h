#pragma once

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"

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
    ActionInterval* getInnerAction() const { return _inner.get(); }
    void setInnerAction(ActionInterval* action) { _inner = {action, _target}; }

    Speed* clone() const override { return _inner ? create(_inner->clone(), _speed) : nullptr; }
    Speed* reverse() const override { return _inner ? create(_inner->reverse(), _speed) : nullptr; }
    bool isDone() const override { return !_inner || _inner->isDone(); }
    void startWithTarget(Node* target) override {
        Action::startWithTarget(target);
        _inner.startWithTarget(target);
    }
    void stop() override {
        _inner.stop();
        Action::stop();
    }
    void step(float dt) override { _inner.step(dt * _speed); }

private:
    float _speed;
    ActionPart<ActionInterval> _inner;
};

}  // namespace engine
