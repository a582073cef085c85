#pragma once

#include "script/ScriptMethod.h"
#include "script/scriptErrors.h"

namespace engine {

template <FixedText Class, FixedText Operation, auto Function>
PyObject* callOrReport(PyObject* self, PyObject* arguments) {
    PyObject* result = MethodEntry<Class, Operation, Function>::positional(self, arguments);
    if (result) return result;
    ReportPyError();
    Py_RETURN_NONE;
}

/// A method that wrong arguments don't stop the script in: the error is reported, and the call gives None.
template <FixedText Class, FixedText Operation, auto Function>
constexpr ScriptMethod forgivingMethod(const char* name) {
    ScriptMethod result = method<Class, Operation, Function>(name);
    result.positional = callOrReport<Class, Operation, Function>;
    return result;
}

}  // namespace engine
