#include "script/ScriptMethod.h"

#include <cstring>
#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/log.h"
#include "script/ScriptType.h"
#include "script/scriptErrors.h"

namespace engine {

/// The interpreter keeps the pointer.
static const char* lastingText(std::string_view text) {
    static auto& texts = *new std::set<std::string, std::less<>>;
    const auto known = texts.find(text);
    return (known == texts.end() ? texts.emplace(text).first : known)->c_str();
}

PyMethodDef ScriptMethod::define() const {
    if (home) *home = &signature;
    // The flags tell the interpreter which kind it is.
    const auto function = keyed ? reinterpret_cast<PyCFunction>(reinterpret_cast<void (*)()>(keyed)) : positional;
    return {lastingText(signature.callName()), function, flags, documentation};
}

PyMethodDef* makeMethodTable(std::span<const ScriptMethod> methods) {
    auto* table = new std::vector<PyMethodDef>;
    for (const ScriptMethod& method : methods) table->push_back(method.define());
    table->push_back({});
    return table->data();
}

PyObject* answerForDeadObject(const char* className, const char* operation, PyObject* self) {
    const int length = static_cast<int>(std::strcspn(operation, "("));  // It may be the name from the table.
    log("Warning: %s %.*s failed!( %p is inexistence! )", className, length, operation, static_cast<void*>(self));
    Py_RETURN_NONE;
}

/// "SetPos(x, y)".
static std::string spell(const ScriptSignature& signature, int total) {
    std::string text(signature.callName());
    text += '(';
    for (int i = 0; i < total; ++i) {
        text.append(i ? ", " : "").append(signature.argumentName(i, total));
    }
    return text + ')';
}

PyObject* refuseCount(const ScriptSignature& signature, Py_ssize_t given, int required, int total) {
    const int wanted = given < required ? required : total;
    PyErr_Format(PyExc_TypeError, "%.300s takes %s %d argument%s (%zd given)", spell(signature, total).c_str(),
                 required == total  ? "exactly"
                 : given < required ? "at least"
                                    : "at most",
                 wanted, wanted == 1 ? "" : "s", given);
    return nullptr;
}

/// The place of the parameter with this keyword, or -1. Keywords belong to the last parameters.
static int placeOf(const ScriptSignature& signature, const char* keyword, int total) {
    const int count = signature.keywordCount();
    for (int i = 0; i < count; ++i) {
        if (std::strcmp(signature.keywords[i], keyword) == 0) return total - count + i;
    }
    return -1;
}

static bool placeKeywords(const ScriptSignature& signature, PyObject* keywords, PyObject** places, int total) {
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(keywords, &at, &key, &value);) {
        const char* keyword = PyString_AsString(key);
        if (!keyword) return false;
        const int place = placeOf(signature, keyword, total);
        if (place < 0) {
            PyErr_Format(PyExc_TypeError, "'%s' is an invalid keyword argument for this function", keyword);
            return false;
        }
        if (places[place]) {
            PyErr_Format(PyExc_TypeError, "Argument given by name ('%s') and position (%d)", keyword, place + 1);
            return false;
        }
        places[place] = value;
    }
    return true;
}

bool gatherArguments(const ScriptSignature& signature, PyObject* arguments, PyObject* keywords, PyObject** places,
                     int required, int total) {
    const Py_ssize_t positional = PyTuple_GET_SIZE(arguments);
    const Py_ssize_t named = keywords ? PyDict_Size(keywords) : 0;
    if (positional + named > total) return refuseCount(signature, positional + named, required, total);
    for (Py_ssize_t i = 0; i < positional; ++i) places[i] = PyTuple_GET_ITEM(arguments, i);
    if (named > 0 && !placeKeywords(signature, keywords, places, total)) return false;
    for (int i = 0; i < required; ++i) {
        if (!places[i]) return refuseCount(signature, positional, required, total);
    }
    return true;
}

PyObject* raiseCaughtException() {
    try {
        throw;
    } catch (const std::bad_alloc&) {
        return PyErr_NoMemory();
    } catch (const std::exception& exception) {
        PyErr_SetString(PyExc_RuntimeError, exception.what());
    } catch (...) {
        PyErr_SetString(PyExc_RuntimeError, "unknown engine error");
    }
    return nullptr;
}

void prepareForObject(PyWrapper& wrapper) {
    if (!wrapper.object) return;
    logError("ERROR: Instance is __init__ more than one!:%s", GetPyStackInfo().c_str());
    wrapper.unlink();
}

/// From "a float is required" or "argument must be string, not int", what it says of the argument of this name.
static std::string tellOf(std::string_view name, std::string_view error) {
    constexpr std::string_view required = " is required", withoutArticle = "must be string";
    std::string text(name);
    if (error.ends_with(required)) {
        return text.append(" must be ").append(error.substr(0, error.size() - required.size()));
    }
    for (const std::string_view subject : {"argument ", "the argument "}) {
        if (!error.starts_with(subject)) continue;
        text.append(" ").append(error.substr(subject.size()));
        const size_t place = text.find(withoutArticle, name.size());
        return place == text.npos ? text : text.insert(place + withoutArticle.rfind(' '), " a");
    }
    return text.append(": ").append(error);
}

void nameArgumentInError(std::string_view name) {
    PyObject *type, *value, *trace;
    PyErr_Fetch(&type, &value, &trace);
    if (value && PyString_Check(value)) {
        const PyOwned old(std::exchange(value, toScript(tellOf(name, PyString_AS_STRING(value)))));
    }
    PyErr_Restore(type, value, trace);
}

bool refuseItem() {
    nameArgumentInError("each item");
    return false;
}

PyObject* refuseArgument(ArgumentCursor cursor, int total) {
    if (PyErr_Occurred()) {
        const int place = static_cast<int>(cursor.next - cursor.first) - 1;
        nameArgumentInError(cursor.signature->argumentName(place, total));
    }
    return cursor.answer;
}

int refuseCreation(const ScriptSignature& signature) {
    if (signature.creationError) {
        ReportPyError();
        PyErr_SetString(PyExc_Exception, signature.creationError);
    }
    return -1;
}

bool parseArgument(PyObject* item, const char* format, void* result) {
    return PyArg_Parse(item, format, result);
}

bool parseBytes(PyObject* item, std::string_view& result) {
    const char* bytes;
    Py_ssize_t size;
    if (!PyArg_Parse(item, "s#", &bytes, &size)) return false;
    result = {bytes, static_cast<size_t>(size)};
    return true;
}

bool readObject(PyObject* item, Ref*& result) {
    if (item == Py_None) return true;
    const PyWrapper* wrapper = PyWrapper::from(item);
    if (!wrapper) return false;
    PythonThread::waitForTurn();  // A function of a module has entered no wrapper yet.
    result = wrapper->object;
    return true;
}

bool refuseForeignObject(PyObject* item, const ScriptType* expected) {
    PyErr_Format(PyExc_TypeError, "argument must be %.100s, not %.100s", expected ? expected->name : "an engine object",
                 Py_TYPE(item)->tp_name);
    return false;
}

bool refuseMissingObject() {
    PyErr_SetString(PyExc_SystemError, "the argument has no engine object: it is gone, or was never made");
    return false;
}

PyOwned openSequence(PyObject* item, bool onlyList, Py_ssize_t size) {
    if (!PyList_Check(item) && (onlyList || !PySequence_Check(item))) {
        PyErr_Format(PyExc_TypeError, "argument must be a %s, not %.100s", onlyList ? "list" : "sequence",
                     Py_TYPE(item)->tp_name);
        return {};
    }
    // Not the list itself: scripts may run while its items are read, and change it.
    PyOwned sequence(PySequence_Tuple(item));
    if (!sequence || size < 0 || PySequence_Fast_GET_SIZE(sequence.get()) == size) return sequence;
    PyErr_Format(PyExc_TypeError, "argument must have %zd items, not %zd", size,
                 PySequence_Fast_GET_SIZE(sequence.get()));
    return {};
}

bool refuseCallback(ArgumentCursor& cursor) {
    log("Can't call %s!!", std::string(cursor.signature->callName()).c_str());
    Py_INCREF(Py_None);
    cursor.answer = Py_None;
    return false;
}

}  // namespace engine
