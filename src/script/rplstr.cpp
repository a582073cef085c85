#include "script/rplstr.h"

#include <memory>
#include <stdexcept>

#include "script/Placeholders.h"
#include "script/guarded.h"
#include "script/rplstrMethods.h"
#include "script/strInsides.h"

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
    if (nestingLevels == 4000) throw std::runtime_error("replaceable string nested too deeply");
    ++nestingLevels;
}
NestingLevel::~NestingLevel() {
    --nestingLevels;
}

PyObject* ob_items(PyObject* replaceable) {
    return carriedBy(replaceable);
}

PyOwned makeReplaceable(std::string_view text) {
    return makeStringWith(PyRplStr_Type, text, PyOwned(PyDict_New()));
}

PyObject* PyRplStr_FromStringObject(PyObject* string) {
    PyOwned result = makeReplaceable(charactersOf(string));
    if (result && isReplaceable(string) && PyDict_Update(ob_items(result.get()), ob_items(string)) < 0) return nullptr;
    return result.take();
}

static PyObject* make(PyTypeObject*, PyObject* arguments, PyObject* keywords) {
    static const char* const names[] = {"object", nullptr};
    PyObject* object = nullptr;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "|O:str", const_cast<char**>(names), &object)) return nullptr;
    if (!object) return makeReplaceable("").take();
    const PyOwned text(PyObject_Str(object));
    return text ? PyRplStr_FromStringObject(text.get()) : nullptr;
}

std::string expandedText(PyObject* string) {
    if (!isReplaceable(string)) return std::string(charactersOf(string));

    const NestingLevel level;
    // On the heap, since thousands of these can stand in each other.
    const auto placeholders = std::make_unique<Placeholders>(ob_items(string));
    std::string text;
    placeholders->walk(
        charactersOf(string), [&](std::string_view part) { text += part; },
        [&](Placeholders::Item& item) {
            // Each level can multiply the length: a few hundred bytes from a peer would fill all memory.
            constexpr size_t longest = 16 << 20;
            text += placeholders->expansionOf(item);
            if (text.size() > longest) throw std::runtime_error("replaceable string expands too far");
        });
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

/// For going through the characters: one expansion serves for all of them.
static PyObject* iterate(PyObject* self) {
    const PyOwned text = expanded(self);
    return text ? PyObject_GetIter(text.get()) : nullptr;
}

static PyObject* iterateBackwards(PyObject* self, PyObject*) {
    const PyOwned text = expanded(self);
    return text ? PyObject_CallFunctionObjArgs(reinterpret_cast<PyObject*>(&PyReversed_Type), text.get(), nullptr)
                : nullptr;
}

/// As all strings, it can't change: the string itself will do.
static PyObject* copy(PyObject* self, PyObject*) {
    return PyOwned::share(self).take();
}

/// Whoever reads a pickle may not know the type: it gets the text that players see.
static PyObject* reduce(PyObject* self, PyObject*) {
    const PyOwned text = expanded(self);
    return text ? Py_BuildValue("O(O)", &PyString_Type, text.get()) : nullptr;
}

void addReplaceableStrings() {
    checkStrInsides();
    addReplaceableMethods();

    static PySequenceMethods sequence{};
    sequence.sq_length = guarded<length>;
    sequence.sq_item = guarded<item>;
    sequence.sq_slice = guarded<slice>;
    static PyMappingMethods mapping{};
    mapping.mp_length = guarded<length>;
    mapping.mp_subscript = guarded<subscript>;

    static PyMethodDef methods[] = {
        {"__reversed__", guarded<iterateBackwards>, METH_NOARGS, nullptr},
        {"__copy__", copy, METH_NOARGS, nullptr},
        {"__deepcopy__", copy, METH_O, nullptr},
        {"__reduce_ex__", guarded<reduce>, METH_O, nullptr},
        {},
    };

    PyTypeObject& type = PyRplStr_Type;
    Py_REFCNT(&type) = 1;
    type.tp_name = "rplstr";
    type.tp_base = &PyString_Type;
    type.tp_flags = Py_TPFLAGS_DEFAULT | Py_TPFLAGS_CHECKTYPES | Py_TPFLAGS_STRING_SUBCLASS | Py_TPFLAGS_HAVE_NEWBUFFER;
    type.tp_dealloc = freeStringAndCarried;
    type.tp_new = guarded<make>;
    type.tp_str = guarded<toString>;
    type.tp_as_sequence = &sequence;
    type.tp_as_mapping = &mapping;
    type.tp_methods = methods;
    auto* object = reinterpret_cast<PyObject*>(&type);
    if (PyType_Ready(&type) < 0 || PyDict_SetItemString(PyEval_GetBuiltins(), type.tp_name, object) < 0) {
        Py_FatalError("Can't initialize rplstr type");
    }
    setHiddenIterator(type, guarded<iterate>);
}

}  // namespace engine
