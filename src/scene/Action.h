#pragma once

#include <string>

#include "base/Clonable.h"
#include "base/Ref.h"
#include "base/RefPtr.h"

namespace engine {

class Node;

/// A change over time that the action manager applies to one node.
class Action : public Ref, public Clonable {
public:
    static constexpr int INVALID_TAG = -1;

    std::string description() const;
    /// A copy that isn't started; null when the action, or a part of it, has none.
    Action* clone() const override { return nullptr; }
    virtual Action* reverse() const { return nullptr; }

    virtual bool isDone() const { return true; }
    virtual void startWithTarget(Node* target) { _target = _originalTarget = target; }
    virtual void stop() { _target = nullptr; }
    /// Seconds since the last frame.
    virtual void step(float) {}
    /// 0 at the start, 1 at the end.
    virtual void update(float) {}

    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }
    unsigned getFlags() const { return _flags; }
    void setFlags(unsigned flags) { _flags = flags; }
    Node* getTarget() const { return _target; }
    void setTarget(Node* target) { _target = target; }
    /// Keeps the target alive, for an action that a script steps without a manager.
    void holdTarget();
    bool isTargetHeld() const;
    Node* getOriginalTarget() const { return _originalTarget; }
    void setOriginalTarget(Node* target) { _originalTarget = target; }

protected:
    // The manager holds the node while it has actions.
    Node* _originalTarget = nullptr;
    Node* _target = nullptr;
    int _tag = INVALID_TAG;
    unsigned _flags = 0;

private:
    RefPtr<Ref> _heldTarget;
};

}  // namespace engine
