#pragma once

#include <cstddef>
#include <new>

#include "script/PyOwned.h"

namespace engine {

struct PyValueHead {
    PyObject_HEAD PyObject* weakReferences;
};

/// A script object around a C++ value, for types that stand for no engine object. Others may refer to it weakly, and
/// the interpreter finds the circles it is part of: the value tells by `traverse` which objects it holds, and lets go
/// of them in `clear`.
template <typename T>
struct PyValue : PyValueHead {
    T value;

    static inline PyTypeObject type{};

    static T& of(PyObject* object) { return static_cast<PyValue*>(reinterpret_cast<PyValueHead*>(object))->value; }
    static T* from(PyObject* object) { return object && Py_TYPE(object) == &type ? &of(object) : nullptr; }

    /// Null without memory.
    static PyOwned make() {
        auto* made = PyObject_GC_New(PyValue, &type);
        if (!made) return {};
        made->weakReferences = nullptr;
        new (&made->value) T();
        PyObject_GC_Track(made);
        return PyOwned(reinterpret_cast<PyObject*>(made));
    }

    /// Fills the type and adds it to the module; what else it can do stands in the type before.
    static bool addTo(PyObject* module, const char* attribute, const char* name) {
        type.tp_name = name;
        type.tp_basicsize = sizeof(PyValue);
        type.tp_flags = Py_TPFLAGS_DEFAULT | Py_TPFLAGS_HAVE_GC;
        type.tp_weaklistoffset = offsetof(PyValueHead, weakReferences);
        type.tp_dealloc = deallocate;
        type.tp_traverse = [](PyObject* self, visitproc visit, void* argument) {
            return of(self).traverse(visit, argument);
        };
        type.tp_clear = [](PyObject* self) {
            of(self).clear();
            return 0;
        };
        if (PyType_Ready(&type) < 0) return false;
        Py_INCREF(&type);
        return PyModule_AddObject(module, attribute, reinterpret_cast<PyObject*>(&type)) == 0;
    }

private:
    static void deallocate(PyObject* self) {
        PyObject_GC_UnTrack(self);
        PyObject_ClearWeakRefs(self);
        of(self).~T();
        PyObject_GC_Del(self);
    }
};

}  // namespace engine
