#include "script/PythonThread.h"

#include <thread>
#include <utility>

#include "script/py.h"

namespace engine {

static std::thread::id scriptThread;

void PythonThread::setThreaded(bool threaded) {
    if (!threaded) acquire();
    _threaded = threaded;
}

void PythonThread::markStarted() {
    scriptThread = std::this_thread::get_id();
    _started = true;
}

bool PythonThread::isScriptThread() {
    return !_started || std::this_thread::get_id() == scriptThread;
}

void PythonThread::acquire() {
    if (!_threaded) return;
    if (_saved) PyEval_RestoreThread(std::exchange(_saved, nullptr));
    _held = true;
}

void PythonThread::release() {
    if (!_threaded || !_started || _saved) return;
    _saved = PyEval_SaveThread();
    _held = false;
}

}  // namespace engine
