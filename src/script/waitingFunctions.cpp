#include "script/waitingFunctions.h"

#include <deque>

#include "script/PyOwned.h"
#include "script/ScriptMethod.h"

namespace engine {

static PyObject* callInTurn(PyObject* function, PyObject* arguments, PyObject* keywords) {
    PythonThread::waitForTurn();
    return PyObject_Call(function, arguments, keywords);
}

static PyOwned waitingFor(PyObject* function) {
    static auto& definitions = *new std::deque<PyMethodDef>;  // The interpreter uses them as long as the process lives.
    const PyMethodDef& direct = *reinterpret_cast<PyCFunctionObject*>(function)->m_ml;
    PyMethodDef& waiting = definitions.emplace_back(plainFunction(direct.ml_name, callInTurn).define());
    waiting.ml_doc = direct.ml_doc;
    return PyOwned(PyCFunction_New(&waiting, function));
}

void makeFunctionsWaitForTurn(PyObject* names) {
    PyObject *name, *value;
    for (Py_ssize_t at = 0; PyDict_Next(names, &at, &name, &value);) {
        const bool isOfType = Py_TYPE(value) == &PyStaticMethod_Type;
        const PyOwned function = isOfType ? PyOwned(PyObject_GetAttrString(value, "__func__")) : PyOwned::share(value);
        // "__new__" has a self, and touches nothing.
        if (!PyCFunction_Check(function.get()) || PyCFunction_GET_SELF(function.get())) continue;
        PyDict_SetItem(names, name, waitingFor(function.get()).get());
    }
}

}  // namespace engine
