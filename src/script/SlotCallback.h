#pragma once

#include "script/PyOwned.h"

namespace engine {

/// Tells connections apart: a bound method by its object and function, anything else by itself.
struct SlotKey {
    const void* object = nullptr;
    const void* function = nullptr;

    static SlotKey of(PyObject* callable);
    bool operator==(const SlotKey&) const = default;
};

/// What one connection of a signal calls. It doesn't keep a method's object alive, and ends with it.
class SlotCallback {
public:
    /// False with a TypeError for what can't be connected.
    bool set(PyObject* signal, PyObject* callable);

    bool isCallableNow() const;
    /// It won't be called any more; the signal drops it with its next change.
    bool isDead() const;
    /// Ends the connection.
    void releaseCallable();
    bool isReleased() const { return !_callable; }

    /// False when a Python error is pending.
    bool call(PyObject* arguments, PyObject* keywords);

    const SlotKey& key() const { return _key; }
    /// The signal it belongs to, or null. Borrowed.
    PyObject* owner() const;

    int traverse(visitproc visit, void* argument) const;
    void clear() { releaseCallable(); }

    bool enabled = false;
    /// May it be called while it runs?
    bool reentrant = false;
    bool idle = false;

private:
    bool isActive() const;

    SlotKey _key;
    PyOwned _owner;     // A weak reference.
    PyOwned _instance;  // A weak reference to a method's object.
    PyOwned _callable;  // Of a method its function.
    bool _asksIsActive = false;
};

}  // namespace engine
