#pragma once

#include "script/PythonThread.h"

namespace engine {

/// Holds the interpreter for a scope: takes it only if the main thread lacks it, and leaves it as it was found.
/// Main thread only. Every call into Python and every drop of a Python object runs under one.
class PythonHold {
public:
    PythonHold() : _taken(!PythonThread::isHeld()) {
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
