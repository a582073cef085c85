#pragma once

#include "actions/ActionInterval.h"
#include "actions/ActionPart.h"
#include "base/RefPtr.h"
#include "scene/Node.h"

namespace engine {

/// Runs an action on another node than the one it is run on.
class TargetedAction : public ActionInterval {
public:
    static TargetedAction* create(Node* target, FiniteTimeAction* action) {
        return action ? makeAction<TargetedAction>(target, action) : nullptr;
    }
    TargetedAction(Node* target, FiniteTimeAction* action)
        : ActionInterval(action->getDuration()), _inner(action), _forcedTarget(target) {}

    Node* getForcedTarget() const { return _forcedTarget; }
    void setForcedTarget(Node* target) { _forcedTarget = target; }

    TargetedAction* clone() const override { return create(_forcedTarget, _inner->clone()); }
    TargetedAction* reverse() const override { return create(_forcedTarget, _inner->reverse()); }
    void startWithTarget(Node* target) override {
        ActionInterval::startWithTarget(target);
        _inner.startWithTarget(_forcedTarget);
    }
    void stop() override { _inner.stop(); }
    void update(float time) override { _inner.update(time); }

private:
    ActionPart<> _inner;
    RefPtr<Node> _forcedTarget;
};

}  // namespace engine
