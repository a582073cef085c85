#pragma once

#include "script/PythonThread.h"
#include "script/py.h"
#include "script/wrapRef.h"

namespace engine {

/// The Python object through which scripts hold an engine object. It owns one reference to it, and the object points
/// back without one. Whoever of the two goes first cuts the link, so either may outlive the other.
struct PyWrapper {
    PyObject_HEAD PyObject* attributes;  // Made when a script first stores one.
    Ref* object;                         // Null before it is linked and after the object went.
    PyObject* weakReferences;
    PyWrapper* older;  // An object may have several wrappers: it names the newest, each names the one before it.
    // All wrappers there are, in one row.
    PyWrapper* next;
    PyWrapper* previous;
    bool entrusted;  // Dropping the wrapper leaves the object alone.
    bool isEnding;   // Its node is being taken out of the scene.

    /// Null when the object is no wrapper.
    static PyWrapper* from(PyObject* object);
    /// The wrapper whose method is called, once the calling thread may touch its object.
    static PyWrapper& enter(PyObject* self) {
        PythonThread::waitForTurn();
        return *reinterpret_cast<PyWrapper*>(self);
    }
    /// Takes away all that scripts stored on wrappers. Those that hold each other in circles end with it: nobody else
    /// looks for such circles, since a game's nodes may live by them until its scripts end.
    static void clearAllAttributes();

    /// Takes a reference to the object.
    void link(Ref* object);
    /// Lets go of the object, if there is one.
    void unlink();
    /// Takes a node out of its scene. A script may add it again later.
    void destroy();
};

/// As wrapRef, with the interpreter's own type: that of another wrapper, which a script may have derived.
PyObject* wrapRef(Ref* object, PyTypeObject* type, bool entrusted);
/// A bare wrapper of a type made ready; null when there is no memory.
PyObject* NewWrapperObject(PyTypeObject* type, bool entrusted);

/// How "Destroy" ends the object's life in the game: a node leaves its scene. bindings/ fills it.
extern void (*destroyScriptObject)(Ref& object);

/// From here on engine objects know their wrappers.
void connectWrappers();

// The slots that all wrapper types share.
void WrapperDealloc(PyObject* self);
int WrapperCompare(PyObject* self, PyObject* other);
long WrapperHash(PyObject* self);
int WrapperTraverse(PyObject* self, visitproc visit, void* argument);
int WrapperClear(PyObject* self);

}  // namespace engine
