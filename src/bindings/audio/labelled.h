#pragma once

#include "base/log.h"
#include "script/ScriptMethod.h"

// No call of "C_wwise" raises: one with wrong arguments logs its label and gives an answer that says so.

namespace engine {

/// -1, as the scripts get it.
inline constexpr uint32_t REFUSED = ~uint32_t{0};

inline PyObject* refusedNumber() {
    return toScript(REFUSED);
}

template <typename Entry, FixedText Label, PyObject* (*Refusal)()>
PyObject* callOrRefuse(PyObject* self, PyObject* arguments, PyObject* keywords) {
    if (PyObject* answer = Entry::keyed(self, arguments, keywords)) return answer;
    PyErr_Clear();
    if (Label.text[0]) logError("%s", Label.text);
    return Refusal();
}

/// Always in the form with keywords: in the others the interpreter would count the arguments, and raise, itself.
template <typename Entry, FixedText Label, PyObject* (*Refusal)() = refusedNumber, typename... Keywords>
constexpr ScriptMethod describeLabelled(bool isStatic, const char* name, Keywords... keywords) {
    return {.signature = {name, {keywords...}},
            .keyed = callOrRefuse<Entry, Label, Refusal>,
            .flags = METH_VARARGS | METH_KEYWORDS,
            .isStatic = isStatic,
            .home = &Entry::signature};
}

/// As `function`. An empty label isn't logged.
template <FixedText Label, auto Function, PyObject* (*Refusal)() = refusedNumber, typename... Keywords>
constexpr ScriptMethod labelled(const char* name, Keywords... keywords) {
    return describeLabelled<FunctionEntry<Function>, Label, Refusal>(true, name, keywords...);
}

}  // namespace engine
