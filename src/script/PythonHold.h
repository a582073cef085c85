#pragma once

#include "script/PythonThread.h"

namespace engine {

/// Holds the interpreter for a scope: takes it only if the main thread lacks it, and leaves it as it was found.
/// Every call into Python and every drop of a Python object runs under one. For the main thread; one that a script
/// started holds the interpreter whenever it gets here.
class PythonHold {
public:
    PythonHold() : _taken(!PythonThread::isHeld() && PythonThread::isScriptThread()) {
        if (_taken) PythonThread::acquire();
    }
    ~PythonHold() {
        if (_taken) PythonThread::release();
    }
    PythonHold(const PythonHold&) = delete;
    PythonHold& operator=(const PythonHold&) = delete;

private:
    const bool _taken;
};

}  // namespace engine
