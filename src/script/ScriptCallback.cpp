#include "script/ScriptCallback.h"

#include <cstdarg>
#include <utility>

#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/py.h"
#include "script/scriptCalls.h"
#include "script/scriptErrors.h"

namespace engine {

/// A decorated or borrowed method can't be found again under its function's own name.
static bool hasMethod(PyObject* object, PyObject* name, PyObject* function) {
    const PyOwned found(PyObject_GetAttr(object, name));
    if (!found) PyErr_Clear();
    return found && PyMethod_Check(found.get()) && PyMethod_GET_FUNCTION(found.get()) == function;
}

ScriptCallback::ScriptCallback(PyObject* callable) {
    if (!callable || callable == Py_None) return;
    const PythonHold hold;
    if (!PyCallable_Check(callable)) return;

    if (PyMethod_Check(callable) && PyMethod_GET_SELF(callable)) {
        PyObject* object = PyMethod_GET_SELF(callable);
        PyObject* function = PyMethod_GET_FUNCTION(callable);
        _target = PyWeakref_NewRef(object, nullptr);
        if (_target) {
            PyOwned name(PyObject_GetAttrString(function, "__name__"));
            if (!name) PyErr_Clear();
            _method = name && hasMethod(object, name.get(), function) ? name.take() : PyOwned::share(function).take();
            return;
        }
        PyErr_Clear();  // Its object can't be watched: the method keeps it alive.
    }
    Py_INCREF(callable);
    _target = callable;
}

ScriptCallback::ScriptCallback(PyObject* object, const char* method) {
    if (!object || object == Py_None) return;
    const PythonHold hold;
    _target = PyWeakref_NewRef(object, nullptr);
    if (_target) {
        _method = PyString_InternFromString(method);
    } else {
        ReportPyError();
    }
}

ScriptCallback ScriptCallback::keeping(PyObject* callable) {
    const PythonHold hold;
    ScriptCallback callback;
    if (!PyCallable_Check(callable)) return callback;
    Py_INCREF(callable);
    callback._target = callable;
    return callback;
}

ScriptCallback::ScriptCallback(const ScriptCallback& other) : _target(other._target), _method(other._method) {
    if (!_target) return;
    const PythonHold hold;
    Py_INCREF(_target);
    Py_XINCREF(_method);
}

ScriptCallback::ScriptCallback(ScriptCallback&& other) noexcept
    : _target(std::exchange(other._target, nullptr)), _method(std::exchange(other._method, nullptr)) {}

ScriptCallback& ScriptCallback::operator=(ScriptCallback other) noexcept {
    std::swap(_target, other._target);
    std::swap(_method, other._method);
    return *this;
}

ScriptCallback::~ScriptCallback() {
    if (!_target) return;
    const PythonHold hold;
    Py_DECREF(_target);
    Py_XDECREF(_method);
}

bool ScriptCallback::isAlive() const {
    return _target && (!_method || GetPyWeakRefTarget(_target));
}

bool ScriptCallback::callWith(const char* resultFormat, void* result, const char* format, va_list values) const {
    if (!_target) return false;
    const PythonHold hold;
    PyOwned callable = PyOwned::share(_method ? GetPyWeakRefTarget(_target) : _target);
    if (!callable) return false;
    if (_method) {
        const PyOwned object = std::move(callable);
        callable = PyOwned(PyString_Check(_method) ? PyObject_GetAttr(object.get(), _method)
                                                   : PyMethod_New(_method, object.get(), nullptr));
    }
    if (!callable && PyErr_ExceptionMatches(PyExc_AttributeError)) {
        PyErr_Clear();
        return false;
    }
    const PyOwned arguments(callable ? Py_VaBuildValue(format, values) : nullptr);
    if (!arguments) {
        ReportPyError();
        return false;
    }
    PyObject* returned = PyEval_CallObjectWithKeywords(callable.get(), arguments.get(), nullptr);
    return ParsePyResult(returned, resultFormat, result) == 0;
}

bool ScriptCallback::call(const char* format, ...) const {
    va_list values;
    va_start(values, format);
    const bool called = callWith("", nullptr, format, values);
    va_end(values);
    return called;
}

bool ScriptCallback::call(bool& result, const char* format, ...) const {
    unsigned char answer = result;
    va_list values;
    va_start(values, format);
    const bool called = callWith("B", &answer, format, values);
    va_end(values);
    result = answer != 0;
    return called;
}

bool ScriptCallback::call(int& result, const char* format, ...) const {
    va_list values;
    va_start(values, format);
    const bool called = callWith("i", &result, format, values);
    va_end(values);
    return called;
}

}  // namespace engine
