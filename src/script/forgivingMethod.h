#pragma once

#include "script/ScriptMethod.h"

// Methods that don't hand the error of wrong arguments to the script: they print it, and `Answer` gives what the script
// gets in its place.

namespace engine {

inline PyObject* answerNone() {
    Py_RETURN_NONE;
}
inline PyObject* answerFalse() {
    Py_RETURN_FALSE;
}

template <typename Entry, PyObject* (*Answer)()>
PyObject* callForgivingly(PyObject* self, PyObject* arguments, PyObject* keywords) {
    if (PyObject* result = Entry::keyed(self, arguments, keywords)) return result;
    PyErr_Print();
    return Answer();
}

/// Always with keywords: else the interpreter would count the arguments, and refuse them, itself.
template <typename Entry, PyObject* (*Answer)(), typename... Keywords>
constexpr ScriptMethod describeForgiving(bool isStatic, const char* name, Keywords... keywords) {
    return {.signature = {name, {keywords...}},
            .keyed = &callForgivingly<Entry, Answer>,
            .flags = METH_VARARGS | METH_KEYWORDS,
            .isStatic = isStatic,
            .home = &Entry::signature};
}

/// As `method`.
template <FixedText Class, FixedText Operation, auto Function, PyObject* (*Answer)() = answerNone, typename... Keywords>
constexpr ScriptMethod forgivingMethod(const char* name, Keywords... keywords) {
    return describeForgiving<MethodEntry<Class, Operation, Function>, Answer>(false, name, keywords...);
}

/// As `function`.
template <auto Function, PyObject* (*Answer)() = answerNone, typename... Keywords>
constexpr ScriptMethod forgivingFunction(const char* name, Keywords... keywords) {
    return describeForgiving<FunctionEntry<Function>, Answer>(true, name, keywords...);
}

}  // namespace engine
