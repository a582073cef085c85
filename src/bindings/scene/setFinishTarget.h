#pragma once

#include "script/py.h"

namespace engine {

class FinishTarget;

/// At the finish `callable(argument)` is called; None takes the target away. False, and nothing changes, for anything
/// else that can't be called.
bool setFinishTarget(FinishTarget& node, PyObject* callable, PyObject* argument);

}  // namespace engine
