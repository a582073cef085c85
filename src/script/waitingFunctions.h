#pragma once

#include "script/py.h"

namespace engine {

/// From now on the functions in this dictionary of a type or a module make a script's thread wait while the scene is
/// drawn, as the methods of an object do. Once for each dictionary.
void makeFunctionsWaitForTurn(PyObject* names);

}  // namespace engine
