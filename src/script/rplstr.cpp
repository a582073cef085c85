#include "script/rplstr.h"

#include <cstddef>
#include <new>
#include <stdexcept>

#include "script/guarded.h"
#include "script/rplstrMethods.h"

namespace engine {

PyTypeObject PyRplStr_Type{};

static bool isEnabled = false;

void PyRplStr_Enable() {
    isEnabled = true;
}
bool PyRplStr_IsEnabled() {
    return isEnabled;
}

static int nestingLevels = 0;

NestingLevel::NestingLevel() {
    if (nestingLevels == 5000) throw std::runtime_error("replaceable string nested too deeply");
    ++nestingLevels;
}
NestingLevel::~NestingLevel() {
    --nestingLevels;
}

/// Where the items of a string of this length lie: the interpreter finds the characters at a fixed place, so only what
/// is behind them is free.
static size_t itemsOffset(Py_ssize_t length) {
    const size_t end = offsetof(PyStringObject, ob_sval) + static_cast<size_t>(length) + 1;
    return (end + alignof(PyObject*) - 1) / alignof(PyObject*) * alignof(PyObject*);
}

static PyObject*& itemsPlace(PyObject* replaceable) {
    char* start = reinterpret_cast<char*>(replaceable);
    return *reinterpret_cast<PyObject**>(start + itemsOffset(PyString_GET_SIZE(replaceable)));
}

PyObject* ob_items(PyObject* replaceable) {
    return itemsPlace(replaceable);
}

PyOwned makeReplaceable(std::string_view text) {
    const auto length = static_cast<Py_ssize_t>(text.size());
    PyOwned items(PyDict_New());
    void* memory = items ? PyObject_Malloc(itemsOffset(length) + sizeof(PyObject*)) : nullptr;
    if (!memory) return PyOwned(PyErr_NoMemory());

    auto* string = PyObject_INIT_VAR(static_cast<PyStringObject*>(memory), &PyRplStr_Type, length);
    string->ob_shash = -1;
    string->ob_sstate = SSTATE_NOT_INTERNED;
    text.copy(string->ob_sval, text.size());
    string->ob_sval[length] = 0;
    auto* object = reinterpret_cast<PyObject*>(string);
    itemsPlace(object) = items.take();
    return PyOwned(object);
}

PyObject* PyRplStr_FromStringObject(PyObject* string) {
    PyOwned result = makeReplaceable(charactersOf(string));
    if (result && isReplaceable(string) && PyDict_Update(ob_items(result.get()), ob_items(string)) < 0) return nullptr;
    return result.take();
}

static void deallocate(PyObject* self) {
    Py_DECREF(ob_items(self));
    PyString_Type.tp_dealloc(self);
}

static PyObject* make(PyTypeObject*, PyObject* arguments, PyObject* keywords) {
    static const char* const names[] = {"object", nullptr};
    PyObject* object = nullptr;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "|O:str", const_cast<char**>(names), &object)) return nullptr;
    if (!object) return makeReplaceable("").take();
    const PyOwned text(PyObject_Str(object));
    return text ? PyRplStr_FromStringObject(text.get()) : nullptr;
}

static void replaceAll(std::string& text, const std::string& placeholder, const std::string& value) {
    // Each level can multiply the length: a few hundred bytes from a peer would fill all memory.
    constexpr size_t longest = 16 << 20;
    std::string result;
    size_t done = 0;
    for (size_t found; (found = text.find(placeholder, done)) != std::string::npos; done = found + placeholder.size()) {
        result.append(text, done, found - done).append(value);
        if (result.size() > longest) throw std::runtime_error("replaceable string expands too far");
    }
    text = result.append(text, done);
}

std::string expandedText(PyObject* string) {
    std::string text(charactersOf(string));
    if (!isReplaceable(string)) return text;

    const NestingLevel level;
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(ob_items(string), &at, &key, &value);) {
        const std::string placeholder = "$" + std::string(charactersOf(key));
        if (text.find(placeholder) != std::string::npos) replaceAll(text, placeholder, expandedText(value));
    }
    return text;
}

PyOwned expanded(PyObject* object) {
    if (!PyString_Check(object) || PyString_CheckExact(object)) return PyOwned::share(object);
    const std::string text = expandedText(object);
    return PyOwned(PyString_FromStringAndSize(text.data(), static_cast<Py_ssize_t>(text.size())));
}

static PyObject* toString(PyObject* self) {
    return expanded(self).take();
}

static Py_ssize_t length(PyObject* self) {
    return static_cast<Py_ssize_t>(expandedText(self).size());
}

static PyObject* item(PyObject* self, Py_ssize_t index) {
    const PyOwned text = expanded(self);
    return text ? PyString_Type.tp_as_sequence->sq_item(text.get(), index) : nullptr;
}

static PyObject* slice(PyObject* self, Py_ssize_t from, Py_ssize_t to) {
    const PyOwned text = expanded(self);
    return text ? PyString_Type.tp_as_sequence->sq_slice(text.get(), from, to) : nullptr;
}

/// Slice objects, as [::2] makes them, cut the template.
static PyObject* subscript(PyObject* self, PyObject* index) {
    const PyOwned text = PyIndex_Check(index) ? expanded(self) : PyOwned::share(self);
    return text ? PyString_Type.tp_as_mapping->mp_subscript(text.get(), index) : nullptr;
}

void addReplaceableStrings() {
    addReplaceableMethods();

    static PySequenceMethods sequence{};
    sequence.sq_length = guarded<length>;
    sequence.sq_item = guarded<item>;
    sequence.sq_slice = guarded<slice>;
    static PyMappingMethods mapping{};
    mapping.mp_length = guarded<length>;
    mapping.mp_subscript = guarded<subscript>;

    PyTypeObject& type = PyRplStr_Type;
    Py_REFCNT(&type) = 1;
    type.tp_name = "rplstr";
    type.tp_base = &PyString_Type;
    type.tp_flags = Py_TPFLAGS_DEFAULT | Py_TPFLAGS_CHECKTYPES | Py_TPFLAGS_STRING_SUBCLASS | Py_TPFLAGS_HAVE_NEWBUFFER;
    type.tp_dealloc = deallocate;
    type.tp_new = guarded<make>;
    type.tp_str = guarded<toString>;
    type.tp_as_sequence = &sequence;
    type.tp_as_mapping = &mapping;
    auto* object = reinterpret_cast<PyObject*>(&type);
    if (PyType_Ready(&type) < 0 || PyDict_SetItemString(PyEval_GetBuiltins(), type.tp_name, object) < 0) {
        Py_FatalError("Can't initialize rplstr type");
    }
}

}  // namespace engine
