#include "script/PyWrapper.h"

#include <cstring>
#include <utility>
#include <vector>

#include "base/log.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/ScriptType.h"
#include "script/scriptCalls.h"

namespace engine {

static bool isWrapperType(const PyTypeObject* type) {
    while (type && type->tp_dealloc != WrapperDealloc) type = type->tp_base;
    return type;
}

PyWrapper* PyWrapper::from(PyObject* object) {
    return isWrapperType(Py_TYPE(object)) ? reinterpret_cast<PyWrapper*>(object) : nullptr;
}

void PyWrapper::link(Ref* newObject) {
    newObject->retain();
    object = newObject;
    older = reinterpret_cast<PyWrapper*>(newObject->wrapperLink());
    newObject->setWrapperLink(reinterpret_cast<PyObject*>(this));
}

void PyWrapper::unlink() {
    if (!object) return;
    Ref* old = std::exchange(object, nullptr);
    PyWrapper* newer = reinterpret_cast<PyWrapper*>(old->wrapperLink());
    if (newer == this) {
        old->setWrapperLink(reinterpret_cast<PyObject*>(older));
    } else {
        while (newer->older != this) newer = newer->older;
        newer->older = older;
    }
    older = nullptr;
    old->release();
}

void PyWrapper::destroy() {
    // Scripts that hear of the end may ask for it again.
    if (!object || std::exchange(isEnding, true)) return;
    destroyScriptObject(*object);
    isEnding = false;
}

static PyWrapper* firstWrapper = nullptr;

PyObject* NewWrapperObject(PyTypeObject* type, bool entrusted) {
    PyObject* made = type->tp_alloc(type, 0);
    if (!made) return nullptr;
    auto* wrapper = reinterpret_cast<PyWrapper*>(made);
    wrapper->entrusted = entrusted;
    wrapper->next = firstWrapper;
    if (firstWrapper) firstWrapper->previous = wrapper;
    firstWrapper = wrapper;
    return made;
}

static void leaveRow(PyWrapper* wrapper) {
    (wrapper->previous ? wrapper->previous->next : firstWrapper) = wrapper->next;
    if (wrapper->next) wrapper->next->previous = wrapper->previous;
}

void PyWrapper::clearAllAttributes() {
    // Held until all are done: each may be the last to hold another.
    std::vector<PyOwned> wrappers;
    for (PyWrapper* wrapper = firstWrapper; wrapper; wrapper = wrapper->next) {
        wrappers.push_back(PyOwned::share(reinterpret_cast<PyObject*>(wrapper)));
    }
    for (const PyOwned& wrapper : wrappers) WrapperClear(wrapper.get());
}

PyObject* wrapRef(Ref* object, const ScriptType* type, bool entrusted) {
    return wrapRef(object, (type ? type : &cRef)->python, entrusted);
}

PyObject* wrapRef(Ref* object, PyTypeObject* type, bool entrusted) {
    if (!object) Py_RETURN_NONE;
    if (PyObject* present = object->getPythonObject()) {
        Py_INCREF(present);
        return present;
    }
    PyObject* made = NewWrapperObject(type, entrusted);
    if (made) reinterpret_cast<PyWrapper*>(made)->link(object);
    return made;
}

/// These end by themselves, and scripts drop their wrappers later.
static bool mayOutliveObject(const PyTypeObject* type) {
    while (type->tp_dealloc != WrapperDealloc) type = type->tp_base;
    return std::strcmp(type->tp_name, "CTimerScriptHandler") == 0;
}

void WrapperDealloc(PyObject* self) {
    auto* wrapper = reinterpret_cast<PyWrapper*>(self);
    leaveRow(wrapper);
    // Any thread may drop the last reference, if only because the cycle collector happens to run on it.
    PythonThread::waitForTurn();
    // Scripts may run below, and a wrapper may die while an error is on its way to its handler.
    PyObject *type, *value, *trace;
    PyErr_Fetch(&type, &value, &trace);
    if (wrapper->object) {
        if (!wrapper->entrusted) wrapper->destroy();
        wrapper->unlink();
    } else if (!mayOutliveObject(Py_TYPE(self))) {
        logError("Error: tp_dealloc() c++ instance is null <%s>", Py_TYPE(self)->tp_name);
    }
    if (wrapper->weakReferences) PyObject_ClearWeakRefs(self);
    Py_CLEAR(wrapper->attributes);
    PyErr_Restore(type, value, trace);
    Py_TYPE(self)->tp_free(self);
}

int WrapperCompare(PyObject* self, PyObject* other) {
    const PyWrapper* wrapper = PyWrapper::from(other);
    return wrapper && wrapper->object == reinterpret_cast<PyWrapper*>(self)->object ? 0 : 1;
}

long WrapperHash(PyObject* self) {
    return reinterpret_cast<long>(reinterpret_cast<PyWrapper*>(self)->object);
}

int WrapperTraverse(PyObject* self, visitproc visit, void* arg) {
    Py_VISIT(reinterpret_cast<PyWrapper*>(self)->attributes);
    return 0;
}

int WrapperClear(PyObject* self) {
    Py_CLEAR(reinterpret_cast<PyWrapper*>(self)->attributes);
    return 0;
}

// What engine objects need of their wrappers.

static bool isAlive(PyObject* wrapper) {
    return Py_REFCNT(wrapper) > 0;
}

/// The object is going: none of its wrappers may reach it any more.
static void unlinkAll(PyObject* newest) {
    for (auto* wrapper = reinterpret_cast<PyWrapper*>(newest); wrapper;) {
        wrapper->object = nullptr;
        wrapper = std::exchange(wrapper->older, nullptr);
    }
}

static void addReference(PyObject* object) {
    const PythonHold hold;
    Py_INCREF(object);
}

static void dropReference(PyObject* object) {
    const PythonHold hold;
    Py_DECREF(object);
}

static void callAsyncDone(Ref& object) {
    const PythonHold hold;
    PyObject* argument = object.asyncCallbackArgument();
    CallPyObjectMethod(object.getPythonObject(), "OnAsyncDone", "", nullptr, "(O)", argument ? argument : Py_None);
}

void connectWrappers() {
    refScriptHooks = {isAlive, unlinkAll, addReference, dropReference, callAsyncDone};
}

}  // namespace engine
