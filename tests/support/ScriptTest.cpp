#include "support/ScriptTest.h"

#include "script/interpreter.h"

using engine::PyOwned;

void ScriptTest::SetUpTestSuite() {
    if (!Py_IsInitialized()) engine::StartPython(3);
}

void ScriptTest::SetUp() {
    names = PyOwned(PyDict_New());
    PyDict_SetItemString(names.get(), "__builtins__", PyEval_GetBuiltins());
}

void ScriptTest::TearDown() {
    EXPECT_FALSE(PyErr_Occurred());
    names = {};
}

void ScriptTest::set(const char* name, PyObject* object) {
    const PyOwned owned(object);
    ASSERT_TRUE(owned);
    PyDict_SetItemString(names.get(), name, object);
}

bool ScriptTest::run(const std::string& lines) {
    const PyOwned result(PyRun_String(lines.c_str(), Py_file_input, names.get(), names.get()));
    if (!result) PyErr_Print();
    return bool(result);
}

std::string ScriptTest::eval(const std::string& expression) {
    const PyOwned result(PyRun_String(expression.c_str(), Py_eval_input, names.get(), names.get()));
    if (result) return PyString_AsString(PyOwned(PyObject_Repr(result.get())).get());
    PyObject *type, *value, *trace;
    PyErr_Fetch(&type, &value, &trace);
    const PyOwned ownType(type), ownValue(value), ownTrace(trace);
    return PyString_AsString(PyOwned(PyObject_GetAttrString(type, "__name__")).get());
}
