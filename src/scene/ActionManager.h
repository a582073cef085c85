#pragma once

#include "base/Ref.h"
#include "base/Vector.h"

namespace engine {

class Action;
class Node;

/// Steps every running action once a frame, filed by the node it runs on.
class ActionManager : public Ref {
public:
    void addAction(Action* action, Node* target, bool paused);
    void removeAction(Action* action);
    void removeActionByTag(int tag, const Node* target);
    void removeAllActionsByTag(int tag, const Node* target);
    void removeActionsByFlags(unsigned flags, const Node* target);
    /// With `pause` nothing of the node runs later in this frame either.
    void removeAllActionsFromTarget(const Node* target, bool pause);
    void removeAllActions();
    Action* getActionByTag(int tag, const Node* target) const;
    ssize_t getNumberOfRunningActionsInTarget(const Node* target) const;

    void pauseTarget(const Node* target);
    void resumeTarget(const Node* target);
    Vector<Node*> pauseAllRunningActions();
    void resumeTargets(const Vector<Node*>& targets);

    void update(float dt);
};

}  // namespace engine
