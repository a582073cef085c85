#include "bindings/scene/setFinishTarget.h"

#include "actions/CallFunc.h"
#include "scene/FinishTarget.h"
#include "script/PyOwned.h"

namespace engine {

bool setFinishTarget(FinishTarget& node, PyObject* callable, PyObject* argument) {
    if (callable == Py_None) {
        node.setOnFinish({});
        return true;
    }
    const ScriptCallback callback(callable);
    if (!callback) return false;
    const PyOwned arguments(PyTuple_Pack(1, argument));
    const RefPtr<CallFunc> call = CallFunc::createWithScript(callback, arguments.get());
    node.setOnFinish([call] { call->execute(); });
    return true;
}

}  // namespace engine
