#pragma once

#include <string>
#include <string_view>

#include "script/PyOwned.h"

// Replaceable strings: texts that keep apart what was put into them, so that the frame and its items can be sent,
// stored and translated one by one. The characters of a replaceable string are a template in which "$" and the key of
// an item stand for that item. Scripts that read the string see the items in their places; comparisons, and whatever
// takes its characters, see the template.

namespace engine {

/// The type "rplstr", a kind of str that none is derived from.
extern PyTypeObject PyRplStr_Type;
inline bool isReplaceable(PyObject* object) {
    return Py_TYPE(object) == &PyRplStr_Type;
}

/// Makes the type, and gives every str the methods that know it. Once, when the interpreter has started.
void addReplaceableStrings();

/// From here on the methods make replaceable strings, where they gave plain ones before.
void PyRplStr_Enable();
bool PyRplStr_IsEnabled();

/// A replaceable string with the same text, and the same items if it has any. Null without memory.
PyObject* PyRplStr_FromStringObject(PyObject* string);
PyOwned makeReplaceable(std::string_view text);
/// The dictionary of a replaceable string's items: strings by their keys. Borrowed.
PyObject* ob_items(PyObject* replaceable);

/// The characters of any string object: of a replaceable one, its template.
inline std::string_view charactersOf(PyObject* string) {
    return {PyString_AS_STRING(string), static_cast<size_t>(PyString_GET_SIZE(string))};
}
/// With all items in their places.
std::string expandedText(PyObject* string);
/// The same as a plain string; an object that is no string is given back as it is.
PyOwned expanded(PyObject* object);

/// Replaceable strings hold each other to any depth, and the stack doesn't: one of these goes with each level, and
/// throws when there are too many.
class NestingLevel {
public:
    NestingLevel();
    ~NestingLevel();
    NestingLevel(const NestingLevel&) = delete;
    NestingLevel& operator=(const NestingLevel&) = delete;
};

}  // namespace engine
