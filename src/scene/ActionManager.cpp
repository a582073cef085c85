#include "scene/ActionManager.h"

#include "scene/Action.h"
#include "scene/Node.h"

namespace engine {

// The table of running actions lands in the next step; until then none runs.
void ActionManager::addAction(Action*, Node*, bool) {}
void ActionManager::removeAction(Action*) {}
void ActionManager::removeActionByTag(int, const Node*) {}
void ActionManager::removeAllActionsByTag(int, const Node*) {}
void ActionManager::removeActionsByFlags(unsigned, const Node*) {}
void ActionManager::removeAllActionsFromTarget(const Node*, bool) {}
void ActionManager::removeAllActions() {}
Action* ActionManager::getActionByTag(int, const Node*) const {
    return nullptr;
}
ssize_t ActionManager::getNumberOfRunningActionsInTarget(const Node*) const {
    return 0;
}
void ActionManager::pauseTarget(const Node*) {}
void ActionManager::resumeTarget(const Node*) {}
Vector<Node*> ActionManager::pauseAllRunningActions() {
    return {};
}
void ActionManager::resumeTargets(const Vector<Node*>&) {}
void ActionManager::update(float) {}

}  // namespace engine
