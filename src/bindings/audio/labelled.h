#pragma once

#include "base/log.h"
#include "script/forgivingMethod.h"

// No call of "C_wwise" raises: one with wrong arguments logs its label and gives an answer that says so.

namespace engine {

/// -1, as the scripts get it.
inline constexpr uint32_t REFUSED = ~uint32_t{0};

inline PyObject* refusedNumber() {
    return toScript(REFUSED);
}

template <FixedText Label, PyObject* (*Refusal)() = refusedNumber>
PyObject* logLabelAnd() {
    PyErr_Clear();
    if (Label.text[0]) logError("%s", Label.text);
    return Refusal();
}

/// As `function`. An empty label isn't logged.
template <FixedText Label, auto Function, PyObject* (*Refusal)() = refusedNumber, typename... Keywords>
constexpr ScriptMethod labelled(const char* name, Keywords... keywords) {
    return withoutObject(forgivingEntry<FunctionEntry<Function>, logLabelAnd<Label, Refusal>>(name, keywords...));
}

}  // namespace engine
