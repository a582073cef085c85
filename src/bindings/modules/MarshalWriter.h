#pragma once

#include <string>

#include "script/py.h"

namespace engine {

/// Writes script values as text for MarshalReader: "(1,a\,b,[\N,\T,],{k:2.5,},)". Containers put a comma behind each of
/// their values; a backslash stands before what would mean something else.
class MarshalWriter {
public:
    void write(PyObject* value);

    const std::string& text() const { return _text; }
    /// Why the text isn't the whole value; null when it is.
    const char* error() const { return _error; }

private:
    void writeContent(PyObject* value);
    void writeLong(PyObject* value);
    void writeFloat(double value);
    void writeReplaceable(PyObject* string);
    void writeString(PyObject* string);
    void writeSequence(PyObject* const* items, Py_ssize_t count);
    void writeDictionary(PyObject* dictionary);
    void writeCharacters(PyObject* string);
    void refuse();

    std::string _text;
    int _depth = 0;
    const char* _error = nullptr;
};

}  // namespace engine
