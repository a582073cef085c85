#pragma once

#include <atomic>

struct _ts;

namespace engine {

/// The main thread's share in the interpreter. In threaded mode it holds the interpreter only while it does work that
/// scripts may see, so that threads which scripts started run while a frame is drawn. Otherwise it always holds it.
class PythonThread {
public:
    static void setThreaded(bool threaded);
    static bool isThreaded() { return _threaded; }

    /// The interpreter has started, on the calling thread: scripts run on no other.
    static void markStarted();
    static bool isStarted() { return _started; }
    /// Any thread. True everywhere until the interpreter has started.
    static bool isScriptThread();

    static bool isHeld() { return _held; }
    static void setHeld(bool held) { _held = held || !_threaded; }
    static void acquire();
    static void release();

    /// For whoever holds the interpreter and is about to touch an engine object. A thread that a script started waits
    /// here while the main thread works without the interpreter, as when it draws the scene.
    static void waitForTurn() {
        if (!_held) [[unlikely]]
            waitUntilHeld();
    }
    /// Main thread, once a frame: lets those threads go on.
    static void admitWaitingThreads();

private:
    static void waitUntilHeld();

    static inline bool _threaded = false;
    static inline bool _started = false;
    static inline std::atomic<bool> _held = true;  // Changes only under the interpreter's lock.
    static inline _ts* _saved = nullptr;
};

}  // namespace engine
