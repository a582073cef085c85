#include <rapidjson/prettywriter.h>

#include "base/unicode.h"
#include "script/PyOwned.h"
#include "script/json.h"
#include "script/scriptErrors.h"
#include "script/scriptResults.h"

namespace engine {

/// Where rapidjson puts one character after the other. Those that the style may want as escapes occur in texts only.
class JsonOutput {
public:
    using Ch = char;

    explicit JsonOutput(const JsonStyle& style) : _style(style) {}

    void Put(char character) {
        if (_style.onlyAscii && (character & 0x80)) {
            putPart(character);
        } else if (_style.escapeSlashes && character == '/') {
            _text += "\\/";
        } else if (_style.escapeHtml && (character == '<' || character == '>' || character == '&')) {
            putEscape(character);
        } else {
            _text += character;
        }
    }
    void Flush() {}

    const std::string& text() const { return _text; }

private:
    /// Collects the bytes of one character.
    void putPart(char byte) {
        _character += byte;
        if (_character.size() < utf8SequenceLength(_character[0])) return;
        std::u16string units;
        StringUtils::UTF8ToUTF16(_character, units);
        for (const char16_t unit : units) putEscape(unit);
        _character.clear();
    }
    void putEscape(unsigned unit) {
        char escape[8];
        std::snprintf(escape, sizeof(escape), "\\u%04x", unit);
        _text += escape;
    }

    const JsonStyle& _style;
    std::string _text;
    std::string _character;
};

static std::string digitsOf(double value, char format, int decimals, int options) {
    char* digits = PyOS_double_to_string(value, format, decimals, options, nullptr);
    std::string text = digits ? digits : "";
    PyMem_Free(digits);
    return text;
}

static std::string floatText(double value, const JsonStyle& style) {
    if (style.plainNumbers) return digitsOf(value, 'f', 6, 0);
    if (style.decimals >= 0) {
        value = PyOS_string_to_double(digitsOf(value, 'f', style.decimals, 0).c_str(), nullptr, nullptr);
    }
    return digitsOf(value, 'r', 0, Py_DTSF_ADD_DOT_0);
}

/// Writes one value after the other; false with a Python error set.
template <typename Writer>
class JsonEncoder {
public:
    JsonEncoder(Writer& writer, const JsonStyle& style) : _writer(writer), _style(style) {}

    bool write(PyObject* value) {
        if (Py_EnterRecursiveCall(const_cast<char*>(" while writing JSON"))) return false;
        const bool written = writeContent(value);
        Py_LeaveRecursiveCall();
        return written;
    }

private:
    bool writeContent(PyObject* value) {
        if (value == Py_None) return _writer.Null();
        if (PyBool_Check(value) && !_style.plainNumbers) return _writer.Bool(value == Py_True);
        if (PyInt_Check(value)) return _writer.Int64(PyInt_AS_LONG(value));
        if (PyLong_Check(value)) return writeNumber(PyOwned(PyLong_Type.tp_str(value)));
        if (PyFloat_Check(value)) return writeFloat(PyFloat_AS_DOUBLE(value));
        if (PyString_Check(value) || PyUnicode_Check(value)) return writeText(value);
        if (PyDict_Check(value)) return writeDictionary(value);
        if (PyList_Check(value) || PyTuple_Check(value) || PyAnySet_Check(value)) return writeSequence(value);
        PyErr_Format(PyExc_TypeError, "%.200s has no JSON form", Py_TYPE(value)->tp_name);
        return false;
    }

    bool writeNumber(const PyOwned& digits) {
        return digits && _writer.RawValue(PyString_AS_STRING(digits.get()), PyString_GET_SIZE(digits.get()),
                                          rapidjson::kNumberType);
    }

    bool writeFloat(double value) {
        if (Py_IS_NAN(value) || Py_IS_INFINITY(value)) {
            PyErr_SetString(PyExc_OverflowError, "JSON has no infinite numbers");
            return false;
        }
        const std::string digits = floatText(value, _style);
        return _writer.RawValue(digits.data(), digits.size(), rapidjson::kNumberType);
    }

    bool writeText(PyObject* text) {
        const PyOwned bytes = PyUnicode_Check(text) ? PyOwned(PyUnicode_AsUTF8String(text)) : PyOwned::share(text);
        if (!bytes) return false;
        const char* start = PyString_AS_STRING(bytes.get());
        const char* cursor = start;
        if (isLegalUtf8String(cursor, start + PyString_GET_SIZE(bytes.get()))) {
            return _writer.String(start, static_cast<rapidjson::SizeType>(cursor - start));
        }
        PyErr_SetString(PyExc_ValueError, "JSON takes texts in UTF-8 only");
        return false;
    }

    bool writeDictionary(PyObject* dictionary) {
        const PyOwned items(PyDict_Items(dictionary));
        if (!items || (_style.sortKeys && PyList_Sort(items.get()) < 0)) return false;
        _writer.StartObject();
        for (Py_ssize_t i = 0; i < PyList_GET_SIZE(items.get()); ++i) {
            PyObject* item = PyList_GET_ITEM(items.get(), i);
            PyObject* key = PyTuple_GET_ITEM(item, 0);
            const PyOwned name = PyUnicode_Check(key) ? PyOwned::share(key) : PyOwned(PyObject_Str(key));
            if (!name || !writeText(name.get()) || !write(PyTuple_GET_ITEM(item, 1))) return false;
        }
        return _writer.EndObject();
    }

    bool writeSequence(PyObject* sequence) {
        // Scripts may run meanwhile, where a key is an object that has to name itself, and change the list.
        const PyOwned items(PySequence_Tuple(sequence));
        if (!items) return false;
        _writer.StartArray();
        for (Py_ssize_t i = 0; i < PyTuple_GET_SIZE(items.get()); ++i) {
            if (!write(PyTuple_GET_ITEM(items.get(), i))) return false;
        }
        return _writer.EndArray();
    }

    Writer& _writer;
    const JsonStyle& _style;
};

template <typename Writer>
static bool writeWith(Writer&& writer, PyObject* value, const JsonStyle& style) {
    return JsonEncoder<std::remove_reference_t<Writer>>(writer, style).write(value);
}

PyObject* writeJson(PyObject* value, const JsonStyle& style) {
    JsonOutput output(style);
    if (style.indent > 0) {
        rapidjson::PrettyWriter<JsonOutput> writer(output);
        writer.SetIndent(' ', static_cast<unsigned>(style.indent));
        if (!writeWith(writer, value, style)) return nullptr;
    } else if (!writeWith(rapidjson::Writer<JsonOutput>(output), value, style)) {
        return nullptr;
    }
    return toScript(std::string_view(output.text()));
}

std::string pythonToJsonString(PyObject* value) {
    const PyOwned json(writeJson(value, {.plainNumbers = true}));
    if (!json) ReportPyError();
    return json ? PyString_AS_STRING(json.get()) : "";
}

}  // namespace engine
