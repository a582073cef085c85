#pragma once

#include <list>
#include <unordered_map>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/Vector.h"

namespace engine {

class Action;
class Node;

/// Steps every running action once a frame, filed by the node it runs on.
class ActionManager : public Ref {
public:
    ActionManager();
    ~ActionManager() override;

    /// `paused` counts when the node has no action yet. An action that runs already is refused.
    void addAction(Action* action, Node* target, bool paused);
    /// Actions that are removed are not stopped.
    void removeAction(Action* action);
    void removeActionByTag(int tag, const Node* target);
    void removeAllActionsByTag(int tag, const Node* target);
    void removeActionsByFlags(unsigned flags, const Node* target);
    /// With `pause` nothing of the node runs later in this frame either.
    void removeAllActionsFromTarget(const Node* target, bool pause);
    void removeAllActions();
    bool isRunning(const Action* action, const Node* target) const;
    Action* getActionByTag(int tag, const Node* target) const;
    ssize_t getNumberOfRunningActionsInTarget(const Node* target) const;

    void pauseTarget(const Node* target);
    void resumeTarget(const Node* target);
    Vector<Node*> pauseAllRunningActions();
    void resumeTargets(const Vector<Node*>& targets);

    void update(float dt);

private:
    /// The actions of one node, which stays alive as long as it has any.
    struct Entry {
        RefPtr<Node> target;
        std::vector<RefPtr<Action>> actions;
        bool paused;
        bool updating = false;
        ptrdiff_t index = 0;  // Of the action being stepped.
    };
    using Entries = std::list<Entry>;

    Entry* find(const Node* target) const;
    void removeActionAtIndex(Entry& entry, ptrdiff_t index);
    template <typename Matches>
    void removeMatching(const Node* target, bool firstOnly, Matches matches);
    /// Keeps the entry whose actions are being stepped: its turn ends later.
    void dropIfEmpty(Entry& entry);

    Entries _entries;  // In the order in which the nodes came.
    std::unordered_map<const Node*, Entries::iterator> _byTarget;
    // Kept until the update is over: one of them may be in the middle of its step.
    std::vector<RefPtr<Action>> _removed;
    bool _updating = false;
};

}  // namespace engine
