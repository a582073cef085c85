#include "bindings/modules/MarshalReader.h"

#include <cstdlib>

#include "bindings/modules/marshalText.h"
#include "script/rplstr.h"
#include "script/scriptResults.h"

namespace engine {

MarshalReader::~MarshalReader() {
    for (; _file && _buffer.size() > _position; _buffer.pop_back()) std::ungetc(_buffer.back(), _file);
}

int MarshalReader::peek() {
    if (_position == _text.size()) {
        const int character = _file ? std::getc(_file) : EOF;
        if (character == EOF) return EOF;
        _buffer += static_cast<char>(character);
        _text = _buffer;
    }
    return static_cast<unsigned char>(_text[_position]);
}

bool MarshalReader::take(char character) {
    if (peek() != static_cast<unsigned char>(character)) return false;
    ++_position;
    return true;
}

PyOwned MarshalReader::read() {
    if (_depth == marshalDepth) {
        PyErr_SetString(PyExc_ValueError, marshalTooDeep);
        return {};
    }
    ++_depth;
    PyOwned value = readContent();
    --_depth;
    return value;
}

PyOwned MarshalReader::readContent() {
    const int first = peek();
    if (startsNumber(first)) return readNumber();
    switch (first) {
        case '(': {
            const PyOwned items = readSequence(')', "TYPE_TUPLE");
            return PyOwned(items ? PyList_AsTuple(items.get()) : nullptr);
        }
        case '[':
            return readSequence(']', "TYPE_LIST");
        case '{':
            return readDictionary();
        case '<':
            return readReplaceable();
        case '\\':
            return readEscaped();
        // The end of the container around it.
        case ')':
        case ']':
        case '}':
            return {};
        default:
            return readString();
    }
}

PyOwned MarshalReader::readSequence(char end, const char* kind) {
    ++_position;
    PyOwned items(PyList_New(0));
    while (items && !take(end)) {
        const PyOwned item = read();
        if (!item || !take(',')) return refuse(kind);
        if (PyList_Append(items.get(), item.get()) < 0) return {};
    }
    return items;
}

PyOwned MarshalReader::readDictionary() {
    ++_position;
    PyOwned items(PyDict_New());
    while (items && !take('}')) {
        const PyOwned key = read();
        if (!key || !take(':')) return refuse("TYPE_DICT");
        const PyOwned value = read();
        if (!value || !take(',')) return refuse("TYPE_DICT");
        if (PyDict_SetItem(items.get(), key.get(), value.get()) < 0) return {};
    }
    return items;
}

/// What isn't a whole replaceable string is a plain one that begins with "<".
PyOwned MarshalReader::readReplaceable() {
    const size_t start = _position;
    if (!_plainStarts.contains(start)) {
        PyOwned string = readTemplate();
        if (string) return PyRplStr_IsEnabled() ? std::move(string) : expanded(string.get());
        PyErr_Clear();
        _position = start;
        _plainStarts.insert(start);
    }
    return readString();
}

PyOwned MarshalReader::readTemplate() {
    ++_position;
    PyOwned string = makeReplaceable(readToken());
    if (!string || !take(',')) return {};
    do {
        const PyOwned key = readString();
        if (!key || !take(':')) return {};
        const PyOwned value = read();
        const PyOwned text(value ? PyObject_Str(value.get()) : nullptr);
        PyObject* item = value && PyString_Check(value.get()) ? value.get() : text.get();
        if (!item || !take(',') || PyDict_SetItem(ob_items(string.get()), key.get(), item) < 0) return {};
    } while (!take('>'));
    return string;
}

PyOwned MarshalReader::readNumber() {
    const std::string token = readToken();
    if (token.find('L') != std::string::npos) {
        return PyOwned(PyLong_FromString(const_cast<char*>(token.c_str()), nullptr, 10));
    }
    // Older texts have "1e+16" and "-inf".
    if (token.find_first_of(".e") != std::string::npos || token == "-inf" || token == "-nan") {
        const double value = PyOS_string_to_double(token.c_str(), nullptr, nullptr);
        return PyOwned(PyErr_Occurred() ? nullptr : PyFloat_FromDouble(value));
    }
    return PyOwned(PyInt_FromLong(std::strtol(token.c_str(), nullptr, 10)));
}

PyOwned MarshalReader::readEscaped() {
    const size_t start = _position++;
    const int sign = peek();
    ++_position;
    switch (sign) {
        case 'L':
            return {};
        case 'N':
            return PyOwned::share(Py_None);
        case 'T':
            return PyOwned::share(Py_True);
        case 'F':
            return PyOwned::share(Py_False);
        case '.':
            return PyOwned::share(Py_Ellipsis);
        case 'S':
            return PyOwned::share(PyExc_StopIteration);
        default:
            _position = start;
            return readString();
    }
}

PyOwned MarshalReader::readString() {
    return PyOwned(toScript(std::string_view(readToken())));
}

/// The characters up to a "," or ":" without a backslash.
std::string MarshalReader::readToken() {
    std::string token;
    for (int character; (character = peek()) != EOF && character != ',' && character != ':';) {
        ++_position;
        if (character == '\\') {
            character = peek();
            if (character == EOF) break;
            ++_position;
            const size_t escape = std::string_view("tnr").find(static_cast<char>(character));
            if (escape != std::string_view::npos) character = "\t\n\r"[escape];
        }
        token += static_cast<char>(character);
    }
    return token;
}

PyOwned MarshalReader::refuse(const char* kind) {
    if (PyErr_Occurred()) return {};
    std::string rest;
    while (rest.size() < 254 && peek() != EOF) rest += _text[_position++];
    PyErr_Format(PyExc_TypeError, "%s:%s", kind, rest.c_str());
    return {};
}

}  // namespace engine
