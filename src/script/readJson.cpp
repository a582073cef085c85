#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <vector>

#include "base/log.h"
#include "script/PyOwned.h"
#include "script/json.h"
#include "script/scriptErrors.h"
#include "script/scriptResults.h"

namespace engine {

/// Builds Python values from what rapidjson meets in a text. A false answer, with a Python error set, ends the reading.
class JsonBuilder {
public:
    explicit JsonBuilder(bool asUnicode) : _asUnicode(asUnicode) {}

    PyObject* takeResult() { return _result.take(); }

    bool Null() { return add(PyOwned::share(Py_None)); }
    bool Bool(bool value) { return add(PyOwned(PyBool_FromLong(value))); }
    bool String(const char* text, rapidjson::SizeType size, bool) { return add(makeText(text, size)); }
    bool StartObject() { return open(PyOwned(PyDict_New())); }
    bool StartArray() { return open(PyOwned(PyList_New(0))); }
    bool EndObject(rapidjson::SizeType) { return close(); }
    bool EndArray(rapidjson::SizeType) { return close(); }

    bool Key(const char* text, rapidjson::SizeType size, bool) {
        _open.back().key = makeText(text, size);
        return bool(_open.back().key);
    }

    /// Whole numbers may have any length.
    bool RawNumber(const char* digits, rapidjson::SizeType size, bool) {
        if (std::string_view(digits, size).find_first_of(".eE") == std::string_view::npos) {
            return add(PyOwned(PyInt_FromString(const_cast<char*>(digits), nullptr, 10)));
        }
        return add(PyOwned(PyFloat_FromDouble(PyOS_string_to_double(digits, nullptr, nullptr))));
    }
    // Never called, as all numbers come as texts.
    bool Int(int) { return false; }
    bool Uint(unsigned) { return false; }
    bool Int64(int64_t) { return false; }
    bool Uint64(uint64_t) { return false; }
    bool Double(double) { return false; }

private:
    struct Container {
        PyOwned value;
        PyOwned key;
    };

    PyOwned makeText(const char* text, rapidjson::SizeType size) const {
        return PyOwned(_asUnicode ? PyUnicode_DecodeUTF8(text, size, nullptr) : PyString_FromStringAndSize(text, size));
    }

    bool open(PyOwned container) {
        if (!container) return false;
        _open.push_back({std::move(container), {}});
        return true;
    }
    bool close() {
        PyOwned container = std::move(_open.back().value);
        _open.pop_back();
        return add(std::move(container));
    }

    bool add(PyOwned value) {
        if (!value) return false;
        if (_open.empty()) {
            _result = std::move(value);
            return true;
        }
        const Container& container = _open.back();
        if (container.key) return PyDict_SetItem(container.value.get(), container.key.get(), value.get()) == 0;
        return PyList_Append(container.value.get(), value.get()) == 0;
    }

    const bool _asUnicode;
    std::vector<Container> _open;
    PyOwned _result;
};

static rapidjson::ParseResult parse(std::string_view json, JsonBuilder& builder) {
    // Not one call inside the other: a text may nest as deep as it likes.
    constexpr unsigned flags = rapidjson::kParseIterativeFlag | rapidjson::kParseNumbersAsStringsFlag;
    rapidjson::MemoryStream stream(json.data(), json.size());
    return rapidjson::Reader().Parse<flags>(stream, builder);
}

PyObject* readJson(std::string_view json, bool asUnicode) {
    JsonBuilder builder(asUnicode);
    const rapidjson::ParseResult result = parse(json, builder);
    if (result) return builder.takeResult();
    if (!PyErr_Occurred()) {
        PyErr_Format(PyExc_ValueError, "%s (%zd)", rapidjson::GetParseError_En(result.Code()),
                     static_cast<Py_ssize_t>(result.Offset()));
    }
    return nullptr;
}

PyObject* stringToPythonDict(const std::string& json) {
    JsonBuilder builder(false);
    const rapidjson::ParseResult result = parse(json, builder);
    if (!result) {
        log("stringToPythonDict-->jsonParseToPaythonError %s\n", rapidjson::GetParseError_En(result.Code()));
        ReportPyError();
        return nullptr;
    }
    PyOwned value(builder.takeResult());
    return PyDict_Check(value.get()) || PyList_Check(value.get()) ? value.take() : nullptr;
}

}  // namespace engine
