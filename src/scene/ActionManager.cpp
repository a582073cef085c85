#include "scene/ActionManager.h"

#include <algorithm>

#include "base/log.h"
#include "scene/Action.h"
#include "scene/Node.h"

namespace engine {

// An action's step may add or remove actions of any node. Entries stand in a list, so that they keep their place; the
// one being stepped outlives its last action until its turn is over, and removals before the running index move it.

ActionManager::ActionManager() = default;

ActionManager::~ActionManager() {
    removeAllActions();
}

ActionManager::Entry* ActionManager::find(const Node* target) const {
    const auto found = _byTarget.find(target);
    return found == _byTarget.end() ? nullptr : &*found->second;
}

bool ActionManager::isRunning(const Action* action, const Node* target) const {
    const Entry* entry = find(target);
    return entry && std::find(entry->actions.begin(), entry->actions.end(), action) != entry->actions.end();
}

void ActionManager::addAction(Action* action, Node* target, bool paused) {
    if (!action || !target) return;
    if (isRunning(action, target) || isRunning(action, action->getOriginalTarget())) {
        log("Warning: an action that runs already can't be run again; run a copy of it");
        return;
    }
    Entry* entry = find(target);
    if (!entry) {
        _entries.push_back({.target = target, .actions = {}, .paused = paused});
        entry = &_entries.back();
        _byTarget.emplace(target, std::prev(_entries.end()));
    }
    entry->actions.emplace_back(action);
    action->startWithTarget(target);
}

// --- Removing ---

void ActionManager::dropIfEmpty(Entry& entry) {
    if (!entry.actions.empty() || entry.updating) return;
    const auto found = _byTarget.find(entry.target);
    const Entries::iterator position = found->second;
    const RefPtr<Node> target = entry.target;  // Goes last: its destructor may come back here.
    _byTarget.erase(found);
    _entries.erase(position);
}

void ActionManager::removeActionAtIndex(Entry& entry, ptrdiff_t index) {
    const RefPtr<Action> action = std::move(entry.actions[index]);
    if (_updating) _removed.push_back(action);
    entry.actions.erase(entry.actions.begin() + index);
    if (entry.index >= index) --entry.index;
    dropIfEmpty(entry);
}

void ActionManager::removeAction(Action* action) {
    Entry* entry = action ? find(action->getOriginalTarget()) : nullptr;
    if (!entry) return;
    const auto found = std::find(entry->actions.begin(), entry->actions.end(), action);
    if (found != entry->actions.end()) removeActionAtIndex(*entry, found - entry->actions.begin());
}

template <typename Matches>
void ActionManager::removeMatching(const Node* target, bool firstOnly, Matches matches) {
    Entry* entry = find(target);
    for (ptrdiff_t i = 0; entry && i < std::ssize(entry->actions);) {
        const Action& action = *entry->actions[i];
        if (action.getOriginalTarget() != target || !matches(action)) {
            ++i;
            continue;
        }
        removeActionAtIndex(*entry, i);
        if (firstOnly) return;
        entry = find(target);  // It goes with its last action.
    }
}

void ActionManager::removeActionByTag(int tag, const Node* target) {
    removeMatching(target, true, [tag](const Action& action) { return action.getTag() == tag; });
}

void ActionManager::removeAllActionsByTag(int tag, const Node* target) {
    removeMatching(target, false, [tag](const Action& action) { return action.getTag() == tag; });
}

void ActionManager::removeActionsByFlags(unsigned flags, const Node* target) {
    if (flags) removeMatching(target, false, [flags](const Action& action) { return action.getFlags() & flags; });
}

void ActionManager::removeAllActionsFromTarget(const Node* target, bool pause) {
    Entry* entry = find(target);
    if (!entry) return;
    if (pause) entry->paused = true;
    std::vector<RefPtr<Action>> actions;
    actions.swap(entry->actions);
    if (_updating) _removed.insert(_removed.end(), actions.begin(), actions.end());
    entry->index = -1;
    dropIfEmpty(*entry);
}

void ActionManager::removeAllActions() {
    std::vector<RefPtr<Node>> targets;
    for (const Entry& entry : _entries) targets.push_back(entry.target);
    for (const auto& target : targets) removeAllActionsFromTarget(target, false);
}

// --- Looking up, pausing ---

Action* ActionManager::getActionByTag(int tag, const Node* target) const {
    const Entry* entry = find(target);
    if (!entry) return nullptr;
    for (Action* action : entry->actions) {
        if (action->getTag() == tag) return action;
    }
    return nullptr;
}

ssize_t ActionManager::getNumberOfRunningActionsInTarget(const Node* target) const {
    const Entry* entry = find(target);
    return entry ? std::ssize(entry->actions) : 0;
}

void ActionManager::pauseTarget(const Node* target) {
    if (Entry* entry = find(target)) entry->paused = true;
}

void ActionManager::resumeTarget(const Node* target) {
    if (Entry* entry = find(target)) entry->paused = false;
}

Vector<Node*> ActionManager::pauseAllRunningActions() {
    Vector<Node*> paused;
    for (Entry& entry : _entries) {
        if (entry.paused) continue;
        entry.paused = true;
        paused.pushBack(entry.target);
    }
    return paused;
}

void ActionManager::resumeTargets(const Vector<Node*>& targets) {
    for (Node* target : targets) resumeTarget(target);
}

// --- The frame ---

void ActionManager::update(float dt) {
    _updating = true;
    for (auto position = _entries.begin(); position != _entries.end();) {
        Entry& entry = *position;
        entry.updating = true;
        // Most of the time goes into waiting for memory: the next node's action comes while this one's runs.
        const auto next = std::next(position);
        if (next != _entries.end() && !next->actions.empty()) __builtin_prefetch(next->actions.front().get());
        for (entry.index = 0; !entry.paused && entry.index < std::ssize(entry.actions); ++entry.index) {
            Action* action = entry.actions[entry.index];
            if (action->getOriginalTarget() != entry.target) {
                // As a part of another action it was started on another node meanwhile.
                removeActionAtIndex(entry, entry.index);
                continue;
            }
            action->step(dt);
            const bool removed = entry.index < 0 || entry.actions[entry.index] != action;
            if (removed || !action->isDone()) continue;
            action->stop();
            removeAction(action);
        }
        entry.updating = false;
        ++position;
        dropIfEmpty(entry);
    }
    _updating = false;
    const std::vector<RefPtr<Action>> removed = std::exchange(_removed, {});
}

}  // namespace engine
