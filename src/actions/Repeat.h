#pragma once

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"

namespace engine {

/// Runs an action a number of times.
class Repeat : public ActionInterval {
public:
    static Repeat* create(FiniteTimeAction* action, unsigned times) {
        return action ? makeAction<Repeat>(action, times) : nullptr;
    }
    Repeat(FiniteTimeAction* action, unsigned times);

    Repeat* clone() const override { return create(_inner->clone(), _count); }
    Repeat* reverse() const override { return create(_inner->reverse(), _count); }
    bool isDone() const override { return _total == _times; }
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    ActionPart<> _inner;
    unsigned _count;
    unsigned _times;
    unsigned _total = 0;  // Runs until now.
    bool _instant;
};

/// Runs an action again and again.
class RepeatForever : public ActionInterval {
public:
    static RepeatForever* create(ActionInterval* action) {
        return action ? makeAction<RepeatForever>(action) : nullptr;
    }
    explicit RepeatForever(ActionInterval* action) : _inner(action) {}

    ActionInterval* getInnerAction() const { return _inner.get(); }
    RepeatForever* clone() const override { return create(_inner->clone()); }
    RepeatForever* reverse() const override { return create(_inner->reverse()); }
    bool isDone() const override { return false; }
    void startWithTarget(Node* target) override;
    void step(float dt) override;

private:
    ActionPart<ActionInterval> _inner;
};

}  // namespace engine
