#pragma once

#include "script/forgivingMethod.h"

// The voice modules log the error of wrong arguments, and answer a fixed value.

namespace engine {

template <auto Value>
PyObject* logAndAnswer() {
    ReportPyError();
    return toScript(Value);
}

template <FixedText Class, FixedText Operation, auto Function, PyObject* (*OnError)() = logAndNone,
          typename... Keywords>
constexpr ScriptMethod answeringMethod(const char* name, Keywords... keywords) {
    return forgivingEntry<MethodEntry<Class, Operation, Function>, OnError>(name, keywords...);
}

template <auto Function, PyObject* (*OnError)() = logAndNone>
constexpr ScriptMethod answeringFunction(const char* name) {
    return withoutObject(forgivingEntry<FunctionEntry<Function>, OnError>(name));
}

}  // namespace engine
