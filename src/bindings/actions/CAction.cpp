#include "scene/Action.h"

#include "scene/ActionManager.h"
#include "scene/Director.h"
#include "scene/Node.h"
#include "script/ScriptType.h"

namespace engine {

/// What an action makes gets the type of the action's own wrapper, whatever kind of action it is.
static PyObject* wrapLike(const Action& action, Action* made) {
    return wrapRef(made, Py_TYPE(action.getPythonObject()), true);
}

static void startWithTarget(Action& action, Node* target) {
    if (!target) return;
    action.startWithTarget(target);
    action.holdTarget();
}

/// Nothing happens before the action was started, nor after its node stopped it: then the node may be gone.
static void step(Action& action, float dt) {
    const ActionManager& manager = *Director::getInstance()->getActionManager();
    if (action.isTargetHeld() || manager.isRunning(&action, action.getOriginalTarget())) action.step(dt);
}

static constexpr ScriptMethod actionMethods[] = {
    method<"Action", "setTag", [](Action& action, int tag) { action.setTag(tag); }>("SetTag(tag)"),
    method<"Action", "getTag", [](Action& action) { return action.getTag(); }>("GetTag"),
    method<"Action", "reverse", [](Action& action) { return wrapLike(action, action.reverse()); }>("Reverse"),
    method<"Action", "clone", [](Action& action) { return wrapLike(action, action.clone()); }>("Clone"),
    method<"Action", "StartWithTarget", [](Action& action, Node* target) { startWithTarget(action, target); }>(
        "StartWithTarget(node)"),
    method<"Action", "Step", [](Action& action, float dt) { step(action, dt); }>("Step(seconds)"),
    method<"Action", "IsDone", [](Action& action) { return action.isDone(); }>("IsDone"),
};

extern ScriptType cAction;
ScriptType cAction{.name = "CAction", .wraps = &scriptTypeOf<Action>, .methods = actionMethods, .entrusted = true};

}  // namespace engine
