#pragma once

#include "actions/ActionPart.h"

namespace engine::extension {

/// One play of one of a part's actions, at the set's speed. A line in it may reach a script that starts another state,
/// so its part must know how far it has come.
class PartAction : public Action {
public:
    /// It plays a copy of the action.
    PartAction(const FiniteTimeAction& action, bool loop, float speed);

    bool hasBegun() const { return _hasBegun; }
    /// The action manager's first step does nothing.
    void waitAFrame() { _waits = true; }
    /// A step that doesn't wait.
    void advance(float dt);
    /// Should it be in the middle of a step, that goes on; but a loop begins no new round in it.
    void retire();

    bool isDone() const override { return _hasBegun && _inner->isDone(); }
    void startWithTarget(Node* target) override;
    void stop() override;
    void step(float dt) override;
    /// Of a loop: within its round.
    void update(float progress) override;

private:
    ActionPart<> _inner;
    float _speed;
    bool _waits = false;
    bool _hasBegun = false;
};

}  // namespace engine::extension
