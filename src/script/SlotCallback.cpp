#include "script/SlotCallback.h"

#include "script/scriptCalls.h"
#include "script/scriptErrors.h"

namespace engine {

/// A method without an object counts as a plain function.
static bool isBound(PyObject* callable) {
    return PyMethod_Check(callable) && PyMethod_GET_SELF(callable);
}

SlotKey SlotKey::of(PyObject* callable) {
    if (isBound(callable)) return {PyMethod_GET_SELF(callable), PyMethod_GET_FUNCTION(callable)};
    return {callable, nullptr};
}

static bool refuse(PyObject* object, const char* lack) {
    PyErr_Format(PyExc_TypeError, "<%s object at %p> not support %s.", Py_TYPE(object)->tp_name, object, lack);
    return false;
}

bool SlotCallback::set(PyObject* signal, PyObject* callable) {
    if (!PyCallable_Check(callable)) return refuse(callable, "call");
    if (isBound(callable)) {
        PyObject* instance = PyMethod_GET_SELF(callable);
        if (!PyType_SUPPORTS_WEAKREFS(Py_TYPE(instance))) return refuse(instance, "ref");
        _instance = PyOwned(PyWeakref_NewRef(instance, nullptr));
        _callable = PyOwned::share(PyMethod_GET_FUNCTION(callable));
    } else {
        _asksIsActive = PyObject_HasAttrString(callable, "IsActive");
        _callable = PyOwned::share(callable);
    }
    _key = SlotKey::of(callable);
    _owner = PyOwned(PyWeakref_NewRef(signal, nullptr));
    enabled = reentrant = idle = true;
    return _owner && (_instance || !isBound(callable));
}

bool SlotCallback::isActive() const {
    if (!_asksIsActive) return true;
    const PyOwned callable = PyOwned::share(_callable.get());
    const PyOwned answer(PyObject_CallMethod(callable.get(), const_cast<char*>("IsActive"), nullptr));
    const int active = answer ? PyObject_IsTrue(answer.get()) : -1;
    if (active < 0) ReportPyError();
    return active > 0;
}

bool SlotCallback::isDead() const {
    return !_callable || !isActive() || (_instance && !GetPyWeakRefTarget(_instance.get()));
}

bool SlotCallback::isCallableNow() const {
    return enabled && idle && !isDead();
}

void SlotCallback::releaseCallable() {
    _callable = {};
}

bool SlotCallback::call(PyObject* arguments, PyObject* keywords) {
    // Whatever runs may release the callable, and "IsActive" may have ended the connection just now.
    PyOwned callable = PyOwned::share(_callable.get());
    if (!callable) return true;
    if (_instance) {
        PyObject* instance = GetPyWeakRefTarget(_instance.get());
        if (!instance) return true;
        callable = PyOwned(PyMethod_New(callable.get(), instance, nullptr));
    }
    const PyOwned result(callable ? PyObject_Call(callable.get(), arguments, keywords) : nullptr);
    return result && !PyErr_Occurred();
}

PyObject* SlotCallback::owner() const {
    return GetPyWeakRefTarget(_owner.get());
}

int SlotCallback::traverse(visitproc visit, void* arg) const {
    Py_VISIT(_owner.get());
    Py_VISIT(_instance.get());
    Py_VISIT(_callable.get());
    return 0;
}

}  // namespace engine
