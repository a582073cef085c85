#pragma once

#include "actions/ActionPart.h"

namespace engine::extension {

/// One play of one of a part's actions, at the set's speed, and how far it has come. A line in it may reach a script
/// that starts another state, so it may be stopped in the middle of its own step.
class PartPlay : public Action {
public:
    /// It plays a copy of the action. `earlier` is what the part has played before, or null.
    PartPlay(const FiniteTimeAction& action, bool loop, float speed, const PartPlay* earlier);

    /// False for what is left of a step in which it was stopped: an end there is not the state's.
    bool isUnderWay() const { return _hasBegun && !_isStopped; }
    /// Should it be in the middle of a step, that goes on; but a loop begins no new round in it.
    void retire();

    /// Does its set wait for nothing more, in this round?
    bool isOver() const { return _isStopped || _hasEnded || !_isAwaited; }
    void setEnded(bool hasEnded) { _hasEnded = hasEnded; }
    /// Nobody waits for what a part plays while it doesn't know the state.
    void setAwaited(bool isAwaited);

    /// A step that doesn't wait.
    void advance(float dt);
    bool isDone() const override { return _hasBegun && _inner->isDone(); }
    void startWithTarget(Node* target) override;
    void stop() override;
    void step(float dt) override;
    /// Of a loop: within its round.
    void update(float progress) override;

private:
    ActionPart<> _inner;
    float _speed;
    unsigned _frame;   // In which it was made.
    int _playsBefore;  // That had begun and were replaced in that frame.
    bool _waitsAFrame;
    bool _hasBegun = false;
    bool _isStopped = false;
    bool _isAwaited = true;
    bool _hasEnded = false;
};

}  // namespace engine::extension
