#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "base/RefPtr.h"
#include "base/Vector.h"
#include "script/PyOwned.h"
#include "script/py.h"
#include "script/scriptValueParts.h"
#include "script/wrapRef.h"

// How the results of C++ functions become Python objects: toScript gives a new reference, or null with an error set.

namespace engine {

/// A new object that the script is to own: dropping its wrapper ends it.
template <typename T>
struct Owned {
    T* object;
};

inline PyObject* toScript(std::floating_point auto value) {
    return PyFloat_FromDouble(value);
}
/// Truth values too: scripts get 0 and 1.
inline PyObject* toScript(std::integral auto value) {
    if constexpr (sizeof(value) == sizeof(long) && std::is_unsigned_v<decltype(value)>) return PyInt_FromSize_t(value);
    return PyInt_FromLong(static_cast<long>(value));
}
template <typename T>
requires std::is_enum_v<T> PyObject* toScript(T value) {
    return PyInt_FromLong(static_cast<long>(value));
}
/// All bytes.
inline PyObject* toScript(std::string_view bytes) {
    return PyString_FromStringAndSize(bytes.data(), static_cast<Py_ssize_t>(bytes.size()));
}
/// A text ends at its first zero.
inline PyObject* toScript(const char* text) {
    if (!text) Py_RETURN_NONE;
    return PyString_FromString(text);
}
inline PyObject* toScript(const std::string& text) {
    return toScript(text.c_str());
}
/// What a function built itself.
inline PyObject* toScript(PyObject* newReference) {
    return newReference;
}
template <std::derived_from<Ref> T>
PyObject* toScript(T* object) {
    return wrapRef(const_cast<std::remove_const_t<T>*>(object));
}
template <typename T>
PyObject* toScript(const RefPtr<T>& object) {
    return wrapRef(object.get());
}
template <typename T>
PyObject* toScript(Owned<T> made) {
    return wrapRef(made.object, scriptTypeOf<T>, false);
}
template <typename T>
requires HasParts<T> PyObject* toScript(const T& value);
template <typename... T>
PyObject* toScript(const std::tuple<T...>& values);

/// Fills the next places of a tuple; false when one couldn't be made.
template <typename T>
bool storeItems(PyObject* tuple, Py_ssize_t& index, const T& value) {
    if constexpr (HasParts<T>) {
        bool stored = true;
        for (const auto part : ScriptValueParts<T>::split(value)) stored = storeItems(tuple, index, part) && stored;
        return stored;
    } else {
        PyObject* item = toScript(value);
        PyTuple_SET_ITEM(tuple, index++, item);
        return item;
    }
}

/// Points, sizes and colours count with each of their numbers: (bool, Vec3) gives a tuple of four.
template <typename... T>
PyObject* makeTuple(const T&... values) {
    constexpr auto itemsOf = []<typename V>(const V*) -> Py_ssize_t {
        if constexpr (HasParts<V>) return ScriptValueParts<V>::count;
        return 1;
    };
    PyObject* tuple = PyTuple_New((0 + ... + itemsOf(static_cast<const T*>(nullptr))));
    Py_ssize_t index = 0;
    if (tuple && !(storeItems(tuple, index, values) & ... & true)) Py_CLEAR(tuple);
    return tuple;
}

template <typename T>
requires HasParts<T> PyObject* toScript(const T& value) {
    return makeTuple(value);
}
template <typename... T>
PyObject* toScript(const std::tuple<T...>& values) {
    return std::apply([](const T&... value) { return makeTuple(value...); }, values);
}

template <typename Range>
PyObject* makeList(const Range& values) {
    PyObject* list = PyList_New(static_cast<Py_ssize_t>(values.size()));
    Py_ssize_t index = 0;
    for (const auto& value : values) {
        if (!list) break;
        PyObject* item = toScript(value);
        if (item) {
            PyList_SET_ITEM(list, index++, item);
        } else {
            Py_CLEAR(list);
        }
    }
    return list;
}
/// Where scripts get a tuple, as for a node's children.
template <typename Range>
PyObject* makeTupleOf(const Range& values) {
    const PyOwned list(makeList(values));
    return list ? PyList_AsTuple(list.get()) : nullptr;
}
template <typename T>
PyObject* toScript(const std::vector<T>& values) {
    return makeList(values);
}
template <typename T>
PyObject* toScript(const Vector<T>& objects) {
    return makeList(objects);
}

}  // namespace engine
