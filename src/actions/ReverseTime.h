#pragma once

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"

namespace engine {

/// Plays a copy of an action from its end to its start.
class ReverseTime : public ActionInterval {
public:
    static ReverseTime* create(const FiniteTimeAction* action) {
        FiniteTimeAction* copy = action ? action->clone() : nullptr;
        return copy ? makeAction<ReverseTime>(copy) : nullptr;
    }
    explicit ReverseTime(FiniteTimeAction* action) : ActionInterval(action->getDuration()), _other(action) {}

    ReverseTime* clone() const override { return create(_other.get()); }
    ActionInterval* reverse() const override { return dynamic_cast<ActionInterval*>(_other->clone()); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        _other.startWithTarget(target);
    }
    void stop() override {
        _other.stop();
        ActionInterval::stop();
    }
    void update(float time) override { _other.update(1 - time); }

private:
    ActionPart<> _other;
};

}  // namespace engine
