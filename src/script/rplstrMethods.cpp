#include "script/rplstrMethods.h"

#include <algorithm>

#include "script/Placeholders.h"
#include "script/guarded.h"
#include "script/rplstr.h"
#include "script/strInsides.h"

namespace engine {

/// The interpreter's own function behind a method of str.
template <FixedText Name>
static PyCFunction own = nullptr;

static bool isString(PyObject* object) {
    return PyString_Check(object);
}

/// Null when self or the arguments couldn't be made.
static PyOwned callWith(PyCFunction function, PyObject* self, const PyOwned& arguments) {
    return PyOwned(self && arguments ? function(self, arguments.get()) : nullptr);
}

static PyOwned newString(std::string_view text) {
    return PyOwned(toScript(text));
}

/// The key of what a method puts in at this position. The "@" keeps "$1" from being found in "$10". All strings share
/// these keys. Null without memory.
static PyObject* keyOf(size_t position) {
    static auto& keys = *new std::vector<PyObject*>;  // Never destroyed: the interpreter may be gone by then.
    while (keys.size() <= position) {
        PyObject* key = toScript(std::to_string(keys.size()) + "@");
        if (!key) return nullptr;
        keys.push_back(key);
    }
    return keys[position];
}

static bool addItem(const PyOwned& replaceable, size_t position, PyObject* value) {
    PyObject* key = keyOf(position);
    return replaceable && key && PyDict_SetItem(ob_items(replaceable.get()), key, value) == 0;
}

static PyObject* join(PyObject* separator, PyObject* texts) {
    if (!PyRplStr_IsEnabled()) return own<"join">(separator, texts);
    const PyOwned sequence(PySequence_Fast(texts, ""));
    if (!sequence) return nullptr;
    const auto count = static_cast<size_t>(PySequence_Fast_GET_SIZE(sequence.get()));
    PyObject** items = PySequence_Fast_ITEMS(sequence.get());
    if (count == 1) return PyOwned::share(items[0]).take();
    if (count == 0 || count > 9999 || !std::all_of(items, items + count, isString)) {
        return own<"join">(separator, sequence.get());
    }

    std::string text = "$1@";
    for (size_t i = 2; i <= count; ++i) text.append("$0@$").append(std::to_string(i)).append("@");
    PyOwned result = makeReplaceable(text);
    bool done = addItem(result, 0, separator);
    for (size_t i = 1; done && i <= count; ++i) done = addItem(result, i, items[i - 1]);
    return done ? result.take() : nullptr;
}

/// A part of a template with those of its items that it names. A part that is nothing but an item is that item.
static PyOwned makePart(std::string_view part, Placeholders& placeholders) {
    PyOwned result = makeReplaceable(part);
    PyObject* only = nullptr;
    bool done = bool(result);
    placeholders.walk(
        part, [](std::string_view) {},
        [&](const Placeholders::Item& item) {
            if (part.size() == charactersOf(item.key).size() + 1) only = item.value;
            done = done && PyDict_SetItem(ob_items(result.get()), item.key, item.value) == 0;
        });
    if (!done) return {};
    return only ? PyOwned::share(only) : std::move(result);
}

/// A text that was put in as an item separates where it stands in the template.
static PyOwned findSeparator(PyObject* items, PyObject* separator) {
    const std::string wanted = expandedText(separator);
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(items, &at, &key, &value);) {
        if (expandedText(value) == wanted) return newString("$" + std::string(charactersOf(key)));
    }
    return expanded(separator);
}

static PyObject* splitReplaceable(PyObject* self, PyObject* arguments) {
    PyObject* separator = Py_None;
    Py_ssize_t limit = -1;
    if (!PyArg_ParseTuple(arguments, "|On:rplsplit", &separator, &limit)) return nullptr;
    if (separator != Py_None && !isString(separator)) {
        return callWith(own<"split">, expanded(self).get(), PyOwned::share(arguments)).take();
    }

    PyObject* items = ob_items(self);
    const PyOwned found = separator == Py_None ? PyOwned::share(Py_None) : findSeparator(items, separator);
    PyOwned parts = callWith(own<"split">, self, PyOwned(Py_BuildValue("(On)", found.get(), limit)));
    if (!parts) return nullptr;
    Placeholders placeholders(items);
    for (Py_ssize_t i = 0; i < PyList_GET_SIZE(parts.get()); ++i) {
        PyOwned part = makePart(charactersOf(PyList_GET_ITEM(parts.get(), i)), placeholders);
        if (!part || PyList_SetItem(parts.get(), i, part.take()) < 0) return nullptr;
    }
    return parts.take();
}

static PyObject* split(PyObject* self, PyObject* arguments) {
    return isReplaceable(self) ? splitReplaceable(self, arguments) : own<"split">(self, arguments);
}

/// "find", "index" and their like.
template <FixedText Name>
static PyObject* search(PyObject* self, PyObject* arguments) {
    const bool isEmpty = PyTuple_GET_SIZE(arguments) == 0;
    if (isEmpty || (!isReplaceable(self) && !isReplaceable(PyTuple_GET_ITEM(arguments, 0)))) {
        return own<Name>(self, arguments);
    }
    const PyOwned text = expanded(self), wanted = expanded(PyTuple_GET_ITEM(arguments, 0));
    const PyOwned first(wanted ? PyTuple_Pack(1, wanted.get()) : nullptr);
    const PyOwned others(PyTuple_GetSlice(arguments, 1, PyTuple_GET_SIZE(arguments)));
    if (!text || !first || !others) return nullptr;
    return callWith(own<Name>, text.get(), PyOwned(PySequence_Concat(first.get(), others.get()))).take();
}

static objobjproc ownContains = nullptr;

static int contains(PyObject* container, PyObject* element) {
    if (!isReplaceable(container) && !isReplaceable(element)) return ownContains(container, element);
    const PyOwned text = expanded(container), wanted = expanded(element);
    return text && wanted ? ownContains(text.get(), wanted.get()) : -1;
}

static PyOwned replacePlain(PyObject* self, PyObject* old, PyObject* with, Py_ssize_t count) {
    if (!self || !with) return {};
    // An earlier replacement may have made a unicode text of it.
    if (!isString(self)) {
        const PyOwned method(PyObject_GetAttrString(self, "replace"));
        return PyOwned(method ? PyObject_CallFunction(method.get(), const_cast<char*>("OOn"), old, with, count)
                              : nullptr);
    }
    return callWith(own<"replace">, self, PyOwned(Py_BuildValue("(OOn)", old, with, count)));
}

/// Gives the placeholder an item, here and in all items. The first binding of a name wins.
static PyOwned bind(PyObject* self, PyObject* placeholder, PyObject* value) {
    const NestingLevel level;
    PyOwned result(PyRplStr_FromStringObject(self));
    if (!result) return {};
    PyObject* items = ob_items(result.get());
    const PyOwned keys(PyDict_Keys(items));
    for (Py_ssize_t i = 0; keys && i < PyList_GET_SIZE(keys.get()); ++i) {
        PyObject* key = PyList_GET_ITEM(keys.get(), i);
        const PyOwned bound = bind(PyDict_GetItem(items, key), placeholder, value);
        if (!bound || PyDict_SetItem(items, key, bound.get()) < 0) return {};
    }

    const PyOwned name = newString(charactersOf(placeholder).substr(1));
    if (!name) return {};
    const bool isUsed = expandedText(self).find(charactersOf(placeholder)) != std::string::npos;
    if (isUsed && !PyDict_GetItem(items, name.get()) && PyDict_SetItem(items, name.get(), value) < 0) return {};
    return result;
}

static PyOwned replaceOne(PyObject* self, PyObject* old, PyObject* with, Py_ssize_t count) {
    if (!PyRplStr_IsEnabled() || !isString(self) || !isString(old) || !isString(with)) {
        return replacePlain(self, old, with, count);
    }
    if (charactersOf(old).size() > 1 && charactersOf(old)[0] == '$') return bind(self, old, with);
    if (!isReplaceable(self) && !isReplaceable(with)) return replacePlain(self, old, with, count);
    return replacePlain(expanded(self).get(), old, expanded(with).get(), count);
}

static PyObject* replace(PyObject* self, PyObject* arguments) {
    if (!PyRplStr_IsEnabled()) return own<"replace">(self, arguments);
    PyObject *old, *with;
    Py_ssize_t count = -1;
    if (!PyArg_ParseTuple(arguments, "OO|n:rplreplace", &old, &with, &count)) return nullptr;
    return replaceOne(self, old, with, count).take();
}

static PyObject* replaceSeveral(PyObject* self, PyObject* arguments) {
    PyOwned result = PyOwned::share(self);
    for (Py_ssize_t i = 0; result && i + 1 < PyTuple_GET_SIZE(arguments); i += 2) {
        result = replaceOne(result.get(), PyTuple_GET_ITEM(arguments, i), PyTuple_GET_ITEM(arguments, i + 1), -1);
    }
    return result.take();
}

/// What "%d" writes.
static PyOwned numberText(PyObject* value) {
    PyOwned number;
    if (PyInt_Check(value) || PyLong_Check(value)) {
        number = PyOwned::share(value);
    } else if (PyNumber_Check(value)) {
        number = PyOwned(PyNumber_Int(value));
        if (!number) {
            PyErr_Clear();
            number = PyOwned(PyNumber_Long(value));
        }
    }
    if (number && PyInt_Check(number.get())) return PyOwned(PyString_FromFormat("%ld", PyInt_AS_LONG(number.get())));
    if (number && PyLong_Check(number.get())) return PyOwned(PyObject_Str(number.get()));
    PyErr_Format(PyExc_TypeError, "%%d format: a number is required, not %.200s", Py_TYPE(value)->tp_name);
    return {};
}

/// What "%s" writes. A string stays the object it is.
static PyOwned itemText(PyObject* value) {
    if (isString(value)) return PyOwned::share(value);
    PyOwned text(_PyObject_Str(value));
    if (!text || isString(text.get())) return text;
    PyErr_SetString(PyExc_TypeError, "%s argument has non-string str()");
    return {};
}

/// Are there no conversions but "%s", "%d" and "%%"?
static bool isSimpleFormat(std::string_view format) {
    for (size_t at = 0; (at = format.find('%', at)) != std::string_view::npos; at += 2) {
        if (at + 1 == format.size() || std::string_view("%ds").find(format[at + 1]) == std::string_view::npos)
            return false;
    }
    return true;
}

static PyObject* format(PyObject* self, PyObject* arguments) {
    const std::string_view format = charactersOf(self);
    if (!PyRplStr_IsEnabled() || !isSimpleFormat(format)) return PyString_Format(self, arguments);

    std::string text;
    std::vector<PyOwned> items;
    for (size_t at = 0; at < format.size(); ++at) {
        if (format[at] != '%' || format[++at] == '%') {
            text += format[at];
            continue;
        }
        const auto taken = static_cast<Py_ssize_t>(items.size());
        if (taken == PyTuple_GET_SIZE(arguments)) {
            PyErr_SetString(PyExc_TypeError, "not enough arguments for format string");
            return nullptr;
        }
        PyObject* argument = PyTuple_GET_ITEM(arguments, taken);
        items.push_back(format[at] == 'd' ? numberText(argument) : itemText(argument));
        if (!items.back()) return nullptr;
        text.append("$").append(std::to_string(items.size())).append("@");
    }
    PyOwned result = makeReplaceable(text);
    for (size_t i = 0; i < items.size(); ++i) {
        if (!addItem(result, i + 1, items[i].get())) return nullptr;
    }
    return result.take();
}

static PyObject* add(PyObject* self, PyObject* arguments) {
    PyObject* other;
    if (!PyArg_ParseTuple(arguments, "O:rpladd", &other)) return nullptr;
    if (!isString(other)) {
        PyErr_SetString(PyExc_SystemError, "rpladd argument is not a string");
        return nullptr;
    }
    if (!PyRplStr_IsEnabled()) return PySequence_Concat(self, other);
    PyOwned result = makeReplaceable("$1@$2@");
    return addItem(result, 1, self) && addItem(result, 2, other) ? result.take() : nullptr;
}

static PyOwned pack(PyObject* string) {
    if (PyString_CheckExact(string)) return PyOwned::share(string);
    PyOwned text = newString(charactersOf(string));
    if (!isReplaceable(string) || PyDict_Size(ob_items(string)) == 0) return text;

    const NestingLevel level;
    const PyOwned items(PyDict_New());
    PyObject *key, *value;
    for (Py_ssize_t at = 0; items && PyDict_Next(ob_items(string), &at, &key, &value);) {
        const PyOwned packed = pack(value);
        if (!packed || PyDict_SetItem(items.get(), key, packed.get()) < 0) return {};
    }
    return PyOwned(text && items ? PyTuple_Pack(2, text.get(), items.get()) : nullptr);
}

static PyObject* packet(PyObject* self, PyObject*) {
    return pack(self).take();
}

template <FixedText Name>
static void replaceOwn(PyCFunction function) {
    own<Name> = replaceStrMethod(Name.text, function);
}

void addReplaceableMethods() {
    own<"join"> = strMethod("join").ml_meth;
    own<"replace"> = strMethod("replace").ml_meth;
    static PyMethodDef added[] = {
        {"rpljoin", guarded<join>, METH_O, strMethod("join").ml_doc},
        {"rplreplace", guarded<replace>, METH_VARARGS, strMethod("replace").ml_doc},
        {"xreplace", guarded<replaceSeveral>, METH_VARARGS,
         "S.xreplace(old1, new1, old2, new2, ... ]) -> rplstr\n\n"
         "Return a copy of string S with all occurrences of substring\nold[x] replaced by new[x]."},
        {"rplformat", guarded<format>, METH_VARARGS, "S.rplformat(* arg) -> rplstr\n\nReturn rplstr"},
        {"rpladd", guarded<add>, METH_VARARGS, "S.rpladd(* arg) -> rplstr\n\nReturn rplstr"},
        {"packet", guarded<packet>, METH_NOARGS,
         "S.packet() -> const char *\n\nReturn str if S are string\nreturn tuple if S are rplstr."},
    };
    for (PyMethodDef& definition : added) {
        const PyOwned method(PyDescr_NewMethod(&PyString_Type, &definition));
        PyDict_SetItemString(PyString_Type.tp_dict, definition.ml_name, method.get());
    }
    replaceOwn<"split">(guarded<split>);
    replaceOwn<"find">(guarded<search<"find">>);
    replaceOwn<"rfind">(guarded<search<"rfind">>);
    replaceOwn<"index">(guarded<search<"index">>);
    replaceOwn<"rindex">(guarded<search<"rindex">>);

    ownContains = replaceStrContains(guarded<contains>);
}

}  // namespace engine
