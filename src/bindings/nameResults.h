#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "script/PyOwned.h"
#include "script/scriptResults.h"

// Queries that answer None where there is nothing to tell.

namespace engine {

template <typename T>
PyObject* valueOrNone(const std::optional<T>& value) {
    if (!value) Py_RETURN_NONE;
    return toScript(*value);
}

inline PyObject* listOrNone(const std::vector<std::string>& names) {
    if (names.empty()) Py_RETURN_NONE;
    return toScript(names);
}

inline PyObject* tupleOrNone(const std::vector<std::string>& names) {
    if (names.empty()) Py_RETURN_NONE;
    return makeTupleOf(names);
}

template <typename Key, typename Value>
PyObject* dictOrNone(const std::map<Key, Value>& items) {
    if (items.empty()) Py_RETURN_NONE;
    PyOwned dict(PyDict_New());
    for (const auto& item : items) {
        const PyOwned key(toScript(item.first)), value(toScript(item.second));
        if (!dict || !key || !value || PyDict_SetItem(dict.get(), key.get(), value.get()) < 0) return nullptr;
    }
    return dict.take();
}

}  // namespace engine
