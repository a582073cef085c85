#include "bindings/services/pluginMethods.h"

namespace engine {

/// Unicode objects go as UTF-8, whatever the interpreter's default is.
static bool readText(PyObject* item, std::string& result) {
    const PyOwned bytes = PyUnicode_Check(item) ? PyOwned(PyUnicode_AsUTF8String(item)) : PyOwned::share(item);
    const char* text;
    if (!bytes || !parseArgument(bytes.get(), "s", &text)) return false;
    result = text;
    return true;
}

bool readTextMap(PyObject* dictionary, bool lenient, plugin::StringMap& result) {
    if (!PyDict_Check(dictionary)) {
        PyErr_Format(PyExc_TypeError, "a dict of texts is needed, not %.50s", Py_TYPE(dictionary)->tp_name);
        return false;
    }
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(dictionary, &at, &key, &value);) {
        std::string name;
        if (!readText(key, name)) return false;
        if (readText(value, result[name])) continue;
        if (!lenient) return false;
        PyErr_Clear();
    }
    return true;
}

}  // namespace engine
