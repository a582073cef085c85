#include "base/log.h"
#include "bindings/modules/MarshalReader.h"
#include "bindings/modules/MarshalWriter.h"
#include "bindings/modules/modules.h"
#include "script/ScriptModule.h"
#include "script/rplstr.h"

namespace engine {

static PyObject* raise(const char* error) {
    PyErr_SetString(PyExc_ValueError, error);
    return nullptr;
}

static PyObject* dumps(PyObject* value) {
    MarshalWriter writer;
    writer.write(value);
    return writer.error() ? raise(writer.error()) : toScript(std::string_view(writer.text()));
}

/// Null with an error set when it is no file or a closed one.
static std::FILE* openFile(PyObject* file, const char* typeError) {
    if (!PyFile_Check(file)) {
        PyErr_SetString(PyExc_TypeError, typeError);
        return nullptr;
    }
    std::FILE* stream = PyFile_AsFile(file);
    if (!stream) raise("I/O operation on closed file");
    return stream;
}

static PyObject* dumpMarshal(PyObject* value, PyObject* file) {
    std::FILE* stream = openFile(file, "marshal.dump() 2nd arg must be file");
    if (!stream) return nullptr;
    MarshalWriter writer;
    writer.write(value);
    if (std::fwrite(writer.text().data(), 1, writer.text().size(), stream) < writer.text().size()) {
        std::clearerr(stream);
        return PyErr_SetFromErrno(PyExc_IOError);
    }
    if (writer.error()) return raise(writer.error());
    Py_RETURN_NONE;
}

static PyObject* readValue(MarshalReader&& reader) {
    PyOwned value = reader.read();
    if (value || PyErr_Occurred()) return value.take();
    logError("NULL object in marshal data");
    return toScript("");
}

static PyObject* loadMarshal(PyObject* file) {
    std::FILE* stream = openFile(file, "marshal.load() arg must be file");
    return stream ? readValue(MarshalReader(stream)) : nullptr;
}

static constexpr ScriptMethod marshalMethods[] = {
    function<PyRplStr_Enable>("use_rplstr")
        .about("From now on joined and formatted texts keep their parts. Show and save str(text)"),
    function<dumpMarshal>("dump(value, file)"),
    function<loadMarshal>("load(file)"),
    function<dumps>("dumps(value)"),
    function<[](std::string_view text, Opt<int>) { return readValue(MarshalReader(text)); }>("loads(text)", "unused"),
};

void makeMarshalModule() {
    makeScriptModule("C_marshal", marshalMethods);
}

}  // namespace engine
