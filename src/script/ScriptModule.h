#pragma once

#include <span>

#include "script/ScriptMethod.h"

namespace engine {

/// Makes a module with these functions and returns it, borrowed; null with an error set. The functions must be constant
/// data that stays.
PyObject* makeScriptModule(const char* name, std::span<const ScriptMethod> functions);

}  // namespace engine
