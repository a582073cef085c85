#include "actions/CallFunc.h"

#include "script/PyOwned.h"
#include "script/PythonHold.h"

namespace engine {

static void drop(PyObject* object) {
    const PythonHold hold;
    Py_DECREF(object);
}

CallFunc* CallFunc::createWithScript(const ScriptCallback& callback, PyObject* arguments) {
    CallFunc* action = create(nullptr);
    action->_script = callback;
    action->_arguments = {arguments ? PyOwned::share(arguments).take() : PyTuple_New(0), drop};
    return action;
}

CallFunc* CallFunc::clone() const {
    CallFunc* copy = create(_function);
    copy->_script = _script;
    copy->_arguments = _arguments;
    return copy;
}

void CallFunc::execute() {
    if (_script) {
        _script.call("O", _arguments.get());
    } else if (_function) {
        _function();
    }
}

void CallFunc::executeWithObject(PyObject* object) {
    if (!_script) return;
    const PythonHold hold;
    const PyOwned first(Py_BuildValue("(O)", object));
    const PyOwned all(PySequence_Concat(first.get(), _arguments.get()));
    _script.call("O", all.get());
}

}  // namespace engine
