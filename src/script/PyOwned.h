#pragma once

#include <utility>

#include "script/py.h"

namespace engine {

/// Owns one reference to a Python object for a scope. The interpreter must be held when it ends.
class PyOwned {
public:
    PyOwned() = default;
    /// Takes over a new reference, as most calls of the C interface return one.
    explicit PyOwned(PyObject* object) : _object(object) {}
    static PyOwned share(PyObject* borrowed) {
        Py_XINCREF(borrowed);
        return PyOwned(borrowed);
    }
    PyOwned(PyOwned&& other) noexcept : _object(other.take()) {}
    PyOwned& operator=(PyOwned&& other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }
    ~PyOwned() { Py_XDECREF(_object); }

    PyObject* get() const { return _object; }
    PyObject* take() { return std::exchange(_object, nullptr); }
    explicit operator bool() const { return _object; }

private:
    PyObject* _object = nullptr;
};

}  // namespace engine
