#include "bindings/modules/modules.h"
#include "script/PyOwned.h"
#include "script/ScriptModule.h"
#include "script/json.h"

namespace engine {

using OnByDefault = Opt<bool, true>;
using OffByDefault = Opt<bool, false>;

static PyObject* encode(PyObject* value, OnByDefault onlyAscii, Opt<int, -1> decimals, OffByDefault escapeHtml,
                        OnByDefault escapeSlashes, OffByDefault sortKeys, Opt<int, 0> indent) {
    return writeJson(value, {.onlyAscii = onlyAscii,
                             .escapeSlashes = escapeSlashes,
                             .escapeHtml = escapeHtml,
                             .sortKeys = sortKeys,
                             .indent = indent,
                             .decimals = decimals});
}

static PyObject* decode(PyObject* text, Opt<bool>) {
    const PyOwned bytes = PyUnicode_Check(text) ? PyOwned(PyUnicode_AsUTF8String(text)) : PyOwned::share(text);
    if (!bytes) return nullptr;
    if (!PyString_Check(bytes.get())) {
        PyErr_SetString(PyExc_TypeError, "Expected String or Unicode");
        return nullptr;
    }
    return readJson({PyString_AS_STRING(bytes.get()), static_cast<size_t>(PyString_GET_SIZE(bytes.get()))}, true);
}

static PyObject* dump(PyObject* value, PyObject* file, OnByDefault onlyAscii, Opt<int, -1> decimals,
                      OffByDefault escapeHtml, OnByDefault escapeSlashes, OffByDefault sortKeys, Opt<int, 0> indent) {
    const PyOwned json(encode(value, onlyAscii, decimals, escapeHtml, escapeSlashes, sortKeys, indent));
    const PyOwned written(
        json ? PyObject_CallMethod(file, const_cast<char*>("write"), const_cast<char*>("(O)"), json.get()) : nullptr);
    if (!written) return nullptr;
    Py_RETURN_NONE;
}

static PyObject* load(PyObject* file, Opt<bool> precise) {
    const PyOwned json(PyObject_CallMethod(file, const_cast<char*>("read"), nullptr));
    return json ? decode(json.get(), precise) : nullptr;
}

template <auto Function, typename... First>
static constexpr ScriptMethod writing(const char* name, First... first) {
    return function<Function>(name, first..., "ensure_ascii", "double_precision", "encode_html_chars",
                              "escape_forward_slashes", "sort_keys", "indent");
}

static constexpr ScriptMethod jsonMethods[] = {
    writing<encode>("encode", "obj"),
    writing<encode>("dumps", "obj"),
    writing<dump>("dump(obj, file)"),
    function<decode>("decode", "obj", "precise_float"),
    function<decode>("loads", "obj", "precise_float"),
    function<load>("load(file)", "precise_float"),
};

void makeJsonModule() {
    makeScriptModule("ujson", jsonMethods);
}

}  // namespace engine
