#include "script/PythonThread.h"

#include <thread>
#include <utility>

#include "script/py.h"

namespace engine {

static std::thread::id scriptThread;
static int waitingThreads = 0;  // Under the interpreter's lock.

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
    if (waitingThreads > 0) _held.notify_all();
}

void PythonThread::release() {
    if (!_threaded || !_started || _saved) return;
    _held = false;
    _saved = PyEval_SaveThread();
}

void PythonThread::waitUntilHeld() {
    if (isScriptThread()) return;
    ++waitingThreads;
    while (!_held) {
        PyThreadState* state = PyEval_SaveThread();
        _held.wait(false);
        PyEval_RestoreThread(state);
    }
    --waitingThreads;
}

void PythonThread::admitWaitingThreads() {
    while (waitingThreads > 0) {
        PyThreadState* state = PyEval_SaveThread();
        std::this_thread::yield();
        PyEval_RestoreThread(state);
    }
}

}  // namespace engine
