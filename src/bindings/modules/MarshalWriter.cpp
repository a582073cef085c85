#include "bindings/modules/MarshalWriter.h"

#include <cmath>

#include "bindings/modules/marshalText.h"
#include "script/rplstr.h"

namespace engine {

void MarshalWriter::write(PyObject* value) {
    if (_error == marshalTooDeep) return;  // A list that holds itself twice would never end.
    if (_depth == marshalDepth) {
        _error = marshalTooDeep;
        return;
    }
    ++_depth;
    writeContent(value);
    --_depth;
}

void MarshalWriter::writeContent(PyObject* value) {
    if (value == Py_None) {
        _text += "\\N";
    } else if (value == PyExc_StopIteration) {
        _text += "\\S";
    } else if (value == Py_Ellipsis) {
        _text += "\\.";
    } else if (PyBool_Check(value)) {
        _text += value == Py_True ? "\\T" : "\\F";
    } else if (PyInt_Check(value)) {
        _text += std::to_string(PyInt_AS_LONG(value));
    } else if (PyLong_Check(value)) {
        writeLong(value);
    } else if (PyFloat_Check(value)) {
        writeFloat(PyFloat_AS_DOUBLE(value));
    } else if (isReplaceable(value) && PyDict_Size(ob_items(value)) > 0) {
        writeReplaceable(value);
    } else if (PyString_Check(value)) {
        writeString(value);
    } else if (PyTuple_Check(value)) {
        _text += '(';
        writeSequence(reinterpret_cast<PyTupleObject*>(value)->ob_item, PyTuple_GET_SIZE(value));
        _text += ')';
    } else if (PyList_Check(value)) {
        _text += '[';
        writeSequence(reinterpret_cast<PyListObject*>(value)->ob_item, PyList_GET_SIZE(value));
        _text += ']';
    } else if (PyDict_Check(value)) {
        writeDictionary(value);
    } else {
        refuse();
    }
}

/// Readers know 64 bits.
void MarshalWriter::writeLong(PyObject* value) {
    int overflow = 0;
    const long long number = PyLong_AsLongLongAndOverflow(value, &overflow);
    if (overflow) return refuse();
    _text += std::to_string(number) + "L";
}

/// Readers know a float by its point, and hold what begins with a letter for a string.
void MarshalWriter::writeFloat(double value) {
    if (std::isnan(value)) {
        _text += "-nan";
        return;
    }
    if (std::isinf(value)) {
        _text += value > 0 ? "1.0e+999" : "-1.0e+999";
        return;
    }
    char* digits = PyOS_double_to_string(value, 'r', 0, Py_DTSF_ADD_DOT_0, nullptr);
    std::string text = digits;
    PyMem_Free(digits);
    if (text.find('.') == std::string::npos) text.insert(text.find('e'), ".0");
    _text += text;
}

void MarshalWriter::writeReplaceable(PyObject* string) {
    _text += '<';
    writeCharacters(string);
    _text += ',';
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(ob_items(string), &at, &key, &value);) {
        writeCharacters(key);
        _text += ':';
        write(value);
        _text += ',';
    }
    _text += '>';
}

void MarshalWriter::writeString(PyObject* string) {
    if (startsNumber(*PyString_AS_STRING(string))) _text += '\\';
    writeCharacters(string);
}

void MarshalWriter::writeSequence(PyObject* const* items, Py_ssize_t count) {
    for (Py_ssize_t i = 0; i < count; ++i) {
        write(items[i]);
        _text += ',';
    }
}

void MarshalWriter::writeDictionary(PyObject* dictionary) {
    _text += '{';
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(dictionary, &at, &key, &value);) {
        write(key);
        _text += ':';
        write(value);
        _text += ',';
    }
    _text += '}';
}

void MarshalWriter::writeCharacters(PyObject* string) {
    const std::string_view characters = charactersOf(string);
    if (!characters.empty() && std::string_view("()<>[]{}").find(characters[0]) != std::string_view::npos) {
        _text += '\\';
    }
    for (const char character : characters) {
        const size_t escape = std::string_view("\t\n\r,:\\").find(character);
        if (escape == std::string_view::npos) {
            _text += character;
        } else {
            _text += '\\';
            _text += "tnr,:\\"[escape];
        }
    }
}

void MarshalWriter::refuse() {
    _text += '?';
    _error = "unmarshallable object";
}

}  // namespace engine
