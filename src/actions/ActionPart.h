#pragma once

#include "actions/FiniteTimeAction.h"
#include "base/RefPtr.h"

namespace engine {

/// An action inside another one, which plays it. It belongs to whoever started it last: a script may have put the same
/// action into several others, and the node it left for may be gone.
template <typename T = FiniteTimeAction>
class ActionPart {
public:
    /// It may have been started already.
    ActionPart(T* action, const Node* target = nullptr) : _action(action), _target(target) {}

    void startWithTarget(Node* target) {
        _target = target;
        if (_action && target) _action->startWithTarget(target);
    }
    void step(float dt) {
        if (isMine()) _action->step(dt);
    }
    void update(float time) {
        if (isMine()) _action->update(time);
    }
    void stop() {
        if (isMine()) _action->stop();
    }

    explicit operator bool() const { return _action; }
    T* get() const { return _action; }
    const T* operator->() const { return _action; }

private:
    bool isMine() const { return _target && _action && _action->getOriginalTarget() == _target; }

    RefPtr<T> _action;
    const Node* _target;  // Only to compare.
};

}  // namespace engine
