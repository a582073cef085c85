#include "script/strInsides.h"

#include <cstddef>
#include <cstring>
#include <utility>

namespace engine {

/// Where the carried object of a string of this length lies: the interpreter finds the characters at a fixed place, so
/// only what is behind them is free.
static size_t carriedOffset(Py_ssize_t length) {
    const size_t end = offsetof(PyStringObject, ob_sval) + static_cast<size_t>(length) + 1;
    return (end + alignof(PyObject*) - 1) / alignof(PyObject*) * alignof(PyObject*);
}

static PyObject*& carriedPlace(PyObject* string) {
    char* start = reinterpret_cast<char*>(string);
    return *reinterpret_cast<PyObject**>(start + carriedOffset(PyString_GET_SIZE(string)));
}

PyOwned makeStringWith(PyTypeObject& type, std::string_view text, PyOwned carried) {
    const auto length = static_cast<Py_ssize_t>(text.size());
    void* memory = carried ? PyObject_Malloc(carriedOffset(length) + sizeof(PyObject*)) : nullptr;
    if (!memory) return PyOwned(PyErr_NoMemory());

    auto* string = PyObject_INIT_VAR(static_cast<PyStringObject*>(memory), &type, length);
    string->ob_shash = -1;
    string->ob_sstate = SSTATE_NOT_INTERNED;
    text.copy(string->ob_sval, text.size());
    string->ob_sval[length] = 0;
    auto* object = reinterpret_cast<PyObject*>(string);
    carriedPlace(object) = carried.take();
    return PyOwned(object);
}

PyObject* carriedBy(PyObject* string) {
    return carriedPlace(string);
}

void freeStringAndCarried(PyObject* string) {
    Py_DECREF(carriedPlace(string));
    PyString_Type.tp_dealloc(string);
}

template <typename Descriptor>
static Descriptor& descriptorOf(const char* name) {
    return *reinterpret_cast<Descriptor*>(PyDict_GetItemString(PyString_Type.tp_dict, name));
}

const PyMethodDef& strMethod(const char* name) {
    return *descriptorOf<PyMethodDescrObject>(name).d_method;
}

PyCFunction replaceStrMethod(const char* name, PyCFunction function) {
    return std::exchange(descriptorOf<PyMethodDescrObject>(name).d_method->ml_meth, function);
}

objobjproc replaceStrContains(objobjproc function) {
    // Types that scripts derive from str take the function for "in" from the method, the interpreter from the type.
    descriptorOf<PyWrapperDescrObject>("__contains__").d_wrapped = reinterpret_cast<void*>(function);
    const objobjproc old = std::exchange(PyString_Type.tp_as_sequence->sq_contains, function);
    PyType_Modified(&PyString_Type);
    return old;
}

void setHiddenIterator(PyTypeObject& type, getiterfunc function) {
    type.tp_iter = function;
}

static bool isMethodAsKnown(const char* name, int flags) {
    PyObject* descriptor = PyDict_GetItemString(PyString_Type.tp_dict, name);
    return descriptor && std::strcmp(Py_TYPE(descriptor)->tp_name, "method_descriptor") == 0 &&
           std::strcmp(strMethod(name).ml_name, name) == 0 && strMethod(name).ml_flags == flags;
}

void checkStrInsides() {
    bool isKnown =
        PyString_Type.tp_basicsize == offsetof(PyStringObject, ob_sval) + 1 && PyString_Type.tp_itemsize == 1;
    isKnown = isKnown && isMethodAsKnown("join", METH_O);
    for (const char* name : {"replace", "split", "find", "rfind", "index", "rindex"}) {
        isKnown = isKnown && isMethodAsKnown(name, METH_VARARGS);
    }
    PyObject* contains = PyDict_GetItemString(PyString_Type.tp_dict, "__contains__");
    isKnown = isKnown && contains && Py_TYPE(contains) == &PyWrapperDescr_Type &&
              descriptorOf<PyWrapperDescrObject>("__contains__").d_wrapped ==
                  reinterpret_cast<void*>(PyString_Type.tp_as_sequence->sq_contains);
    if (!isKnown) Py_FatalError("This interpreter's str isn't made as the engine knows it");
}

}  // namespace engine
