#pragma once

#include <string_view>

#include "script/PyOwned.h"

// All that relies on how the interpreter's own str is made inside: strings that carry an object, and other functions in
// the place of str's own. No other file does; this one looks, when the program starts, whether all is as it knows it.

namespace engine {

/// Ends the program when this interpreter's str is made in another way.
void checkStrInsides();

/// A string of a type derived from str, with these characters and an object beside them, which it owns. Null without
/// memory.
PyOwned makeStringWith(PyTypeObject& type, std::string_view text, PyOwned carried);
/// Borrowed.
PyObject* carriedBy(PyObject* string);
/// The deallocation of such a type.
void freeStringAndCarried(PyObject* string);

/// What the interpreter knows of a method of str.
const PyMethodDef& strMethod(const char* name);
/// Gives back the function that was there.
PyCFunction replaceStrMethod(const char* name, PyCFunction function);
objobjproc replaceStrContains(objobjproc function);
/// Makes a type iterable that is ready already. Such a type has no "__iter__", by which scripts tell lists from
/// strings.
void setHiddenIterator(PyTypeObject& type, getiterfunc function);

}  // namespace engine
