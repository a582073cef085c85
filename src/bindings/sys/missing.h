#pragma once

#include <utility>

#include "base/log.h"
#include "script/ScriptMethod.h"

namespace engine {

template <size_t N>
PyObject* toScript(const FixedText<N>& text) {
    return toScript(text.text);
}

template <FixedText Name, auto... Answer>
PyObject* answerForMissing(PyObject*, PyObject*, PyObject*) {
    static bool told = false;
    if (!std::exchange(told, true)) log("C_sys.%s isn't there yet", Name.text);
    if constexpr (sizeof...(Answer) == 0)
        Py_RETURN_NONE;
    else
        return toScript(Answer...);
}

/// The table entry of a function whose engine side isn't there yet. It takes any arguments, answers as a machine that
/// lacks the service does (None if nothing is given), and says so in the log once.
template <FixedText Name, auto... Answer>
inline constexpr ScriptMethod missing = plainMethod(Name.text, answerForMissing<Name, Answer...>);

}  // namespace engine
