#pragma once

#include "script/PythonHold.h"
#include "script/scriptCalls.h"

namespace engine {

/// Calls a method of the object's wrapper, if it has a wrapper and that has the method.
template <typename... Values>
void tellScript(const Ref& object, const char* method, const char* format, Values... values) {
    if (!object.wrapperLink()) return;
    const PythonHold hold;
    CallPyObjectMethod(object.getPythonObject(), method, "", nullptr, format, values...);
}

}  // namespace engine
