#pragma once

#include "script/ScriptMethod.h"
#include "script/scriptErrors.h"

// Methods that don't hand the error of wrong arguments to the script, but give a fixed answer in its place.

namespace engine {

inline PyObject* answerNone() {
    Py_RETURN_NONE;
}
inline PyObject* answerFalse() {
    Py_RETURN_FALSE;
}

// What deals with the pending error, and answers.
template <PyObject* (*Answer)()>
PyObject* logAnd() {
    ReportPyError();
    return Answer();
}
inline PyObject* logAndNone() {
    return logAnd<answerNone>();
}
inline PyObject* logAndFalse() {
    return logAnd<answerFalse>();
}
inline PyObject* logAndZero() {
    ReportPyError();
    return toScript(0);
}

template <typename Entry, PyObject* (*OnError)()>
PyObject* callForgivingly(PyObject* self, PyObject* arguments, PyObject* keywords) {
    PyObject* result = Entry::keyed(self, arguments, keywords);
    return result ? result : OnError();
}

/// Always in the form with keywords: in the others the interpreter would count the arguments, and raise, itself.
template <typename Entry, PyObject* (*OnError)() = logAndNone, typename... Keywords>
constexpr ScriptMethod forgivingEntry(const char* name, Keywords... keywords) {
    return {.signature = signatureOf<Entry>(name, keywords...),
            .keyed = &callForgivingly<Entry, OnError>,
            .flags = METH_VARARGS | METH_KEYWORDS,
            .home = &Entry::signature};
}

constexpr ScriptMethod withoutObject(ScriptMethod method) {
    method.isStatic = true;
    return method;
}

/// As `method`; the error goes to the log.
template <FixedText Class, FixedText Operation, auto Function, PyObject* (*Answer)() = answerNone, typename... Keywords>
constexpr ScriptMethod forgivingMethod(const char* name, Keywords... keywords) {
    return forgivingEntry<MethodEntry<Class, Operation, Function>, logAnd<Answer>>(name, keywords...);
}

/// As `function`; the error goes to the log.
template <auto Function, PyObject* (*Answer)() = answerNone, typename... Keywords>
constexpr ScriptMethod forgivingFunction(const char* name, Keywords... keywords) {
    return withoutObject(forgivingEntry<FunctionEntry<Function>, logAnd<Answer>>(name, keywords...));
}

}  // namespace engine
