#include "bindings/model/modelArguments.h"

#include <memory>

#include "script/PythonHold.h"

namespace engine {

std::function<void(bool)> callbackWithArgument(PyObject* callable, PyObject* argument) {
    const ScriptCallback callback(callable);
    if (!callback) return {};
    const std::shared_ptr<PyObject> kept(PyOwned::share(argument).take(), [](PyObject* object) {
        const PythonHold hold;
        Py_DECREF(object);
    });
    return [callback, kept](bool flag) { callback.call("(iO)", static_cast<int>(flag), kept.get()); };
}

}  // namespace engine
