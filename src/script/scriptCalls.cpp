#include "script/scriptCalls.h"

#include <cstdarg>

#include "script/PyOwned.h"
#include "script/py.h"
#include "script/scriptErrors.h"

namespace engine {

int ParsePyResult(PyObject* returned, const char* resultFormat, void* result) {
    const PyOwned value(returned);
    if (!value) {
        ReportPyError();
        return -1;
    }
    if (!result) return 0;
    if (value.get() == Py_None) return -1;
    if (resultFormat[0] == 'O' && !resultFormat[1]) {
        Py_INCREF(value.get());
        *static_cast<PyObject**>(result) = value.get();
        return 0;
    }
    if (PyArg_Parse(value.get(), resultFormat, result)) return 0;
    ReportPyError();
    return -1;
}

static int callWith(PyObject* callable, PyObject* arguments, const char* resultFormat, void* result) {
    return ParsePyResult(PyEval_CallObjectWithKeywords(callable, arguments, nullptr), resultFormat, result);
}

static PyOwned buildArguments(const char* format, va_list values) {
    PyOwned arguments(Py_VaBuildValue(format, values));
    if (!arguments) ReportPyError();
    return arguments;
}

int CallPyModuleFunc(const char* moduleName, const char* function, const char* resultFormat, void* result,
                     const char* format, ...) {
    const PyOwned module(PyImport_ImportModule(moduleName));
    if (!module) {
        LogScriptText(FormatText("Can't load %s", moduleName));
        ReportPyError();
        return -1;
    }
    const PyOwned callable(PyObject_GetAttrString(module.get(), function));
    if (!callable) {
        LogScriptText(FormatText("Can't get %s.%s", moduleName, function));
        ReportPyError();
        return -1;
    }
    va_list values;
    va_start(values, format);
    const PyOwned arguments = buildArguments(format, values);
    va_end(values);
    return arguments ? callWith(callable.get(), arguments.get(), resultFormat, result) : 1;
}

int CallPyObjectMethod(PyObject* object, const char* method, const char* resultFormat, void* result, const char* format,
                       ...) {
    if (!object) return -1;
    const PyOwned callable(PyObject_GetAttrString(object, method));
    if (!callable) {
        if (PyErr_ExceptionMatches(PyExc_AttributeError)) PyErr_Clear();
        ReportPyError();
        return -1;
    }
    va_list values;
    va_start(values, format);
    const PyOwned arguments = buildArguments(format, values);
    va_end(values);
    return arguments ? callWith(callable.get(), arguments.get(), resultFormat, result) : -1;
}

int CallPyCallable(PyObject* callable, const char* resultFormat, void* result, const char* format, ...) {
    if (!callable) return -1;
    va_list values;
    va_start(values, format);
    const PyOwned arguments = buildArguments(format, values);
    va_end(values);
    return arguments ? callWith(callable, arguments.get(), resultFormat, result) : -1;
}

PyObject* GetPyWeakRefTarget(PyObject* reference) {
    PyObject* target = reference ? PyWeakref_GetObject(reference) : nullptr;
    return target == Py_None ? nullptr : target;
}

PyObject* GetPyRefTarget(PyObject* object) {
    return object && PyWeakref_Check(object) ? GetPyWeakRefTarget(object) : object;
}

}  // namespace engine
