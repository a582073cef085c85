#pragma once

#include "base/Ref.h"

// Calls from the engine into scripts. `format` builds the argument tuple as Py_BuildValue does ("(Of)"); `resultFormat`
// reads the result into `result` as PyArg_Parse does ("B", "i"; with "O" the caller owns the reference), and both are
// empty when no result is wanted. 0 means success; then, and only then, the result was written. Every script error is
// reported once. The caller holds the interpreter: what keeps a target that scripts set is a ScriptCallback, which sees
// to that itself.

namespace engine {

int CallPyModuleFunc(const char* module, const char* function, const char* resultFormat, void* result,
                     const char* format, ...);
/// A missing method is no error, but no success either.
int CallPyObjectMethod(PyObject* object, const char* method, const char* resultFormat, void* result, const char* format,
                       ...);
int CallPyCallable(PyObject* callable, const char* resultFormat, void* result, const char* format, ...);
/// Takes over the reference to what a call returned; null stands for a call that raised.
int ParsePyResult(PyObject* returned, const char* resultFormat, void* result);

/// What a weak reference or proxy stands for, null when that is gone; any other object itself. Adds no reference.
PyObject* GetPyRefTarget(PyObject* object);
PyObject* GetPyWeakRefTarget(PyObject* reference);

}  // namespace engine
