#include "script/flsImporter.h"

#include <ctime>

#include "base/log.h"
#include "files/flsArchive.h"
#include "script/PyOwned.h"
#include "script/ScriptModule.h"
#include "script/python/archiveImporter.py.h"
#include "script/scriptErrors.h"

namespace engine {

static PyObject* raise(PyObject* type, const char* format, const std::string& path) {
    const PyOwned module(PyImport_ImportModule("zipimport"));
    const PyOwned error(module ? PyObject_GetAttrString(module.get(), "ZipImportError") : nullptr);
    if (error) PyErr_Format(type ? type : error.get(), format, path.c_str());
    return nullptr;
}

/// Name: (path, method, compressed size, size, offset, time, date, checksum)
static PyObject* readDirectory(const std::string& path) {
    std::vector<FlsEntry> entries;
    switch (readFlsDirectory(path, entries)) {
        case FlsError::NONE:
            break;
        case FlsError::CANT_OPEN:
            return raise(nullptr, "can't open Zip file: '%.200s'", path);
        default:
            // The interpreter goes on to the next folder without a word.
            logError("not a Fls file: '%.200s'", path.c_str());
            return raise(nullptr, "not a Fls file: '%.200s'", path);
    }
    PyObject* directory = PyDict_New();
    for (const FlsEntry& entry : entries) {
        const PyOwned item(Py_BuildValue("(sHIIIHHI)", (path + "/" + entry.name).c_str(), entry.method,
                                         entry.compressedSize, entry.size, entry.offset, entry.time, entry.date,
                                         entry.checksum));
        PyDict_SetItemString(directory, entry.name.c_str(), item.get());
    }
    return directory;
}

static PyObject* readEntry(const std::string& path, const FlsEntry& entry) {
    std::string content;
    switch (readFlsEntry(path, entry, content)) {
        case FlsError::NONE:
            return toScript(std::string_view(content));
        case FlsError::CANT_OPEN:
            return raise(PyExc_IOError, "zipimport: can not open file %s", path);
        default:
            return raise(nullptr, "bad local file header in %s", path);
    }
}

/// Of a file's time as archives keep it, in this machine's time zone.
static long secondsOf(unsigned time, unsigned date) {
    std::tm parts{};
    parts.tm_year = static_cast<int>(date >> 9 & 127) + 80;
    parts.tm_mon = static_cast<int>(date >> 5 & 15) - 1;
    parts.tm_mday = static_cast<int>(date & 31);
    parts.tm_hour = static_cast<int>(time >> 11 & 31);
    parts.tm_min = static_cast<int>(time >> 5 & 63);
    parts.tm_sec = static_cast<int>(time & 31) * 2;
    parts.tm_isdst = -1;
    return std::mktime(&parts);
}

static constexpr ScriptMethod archiveFunctions[] = {
    function<secondsOf>("secondsOf(time, date)"),
    function<[](const std::string& path) { return readDirectory(path); }>("readDirectory(path)"),
    function<[](const std::string& path, unsigned method, unsigned compressedSize, unsigned size, unsigned offset,
                unsigned, unsigned, unsigned checksum) {
        return readEntry(path, {.name = {},
                                .method = static_cast<uint16_t>(method),
                                .checksum = checksum,
                                .compressedSize = compressedSize,
                                .size = size,
                                .offset = offset});
    }>("readEntry(path, method, compressedSize, size, offset, time, date, checksum)"),
};

void installFlsImporter() {
    PyObject* functions = makeScriptModule("_flsarchive", archiveFunctions);
    if (!functions) return static_cast<void>(ReportPyError());
    const PyOwned names(PyDict_Copy(PyModule_GetDict(functions)));
    PyDict_SetItemString(names.get(), "__builtins__", PyEval_GetBuiltins());
    // Under this name it stands in the scripts' error reports.
    const PyOwned code(Py_CompileString(archiveImporter_py, "<zipimport>", Py_file_input));
    const PyOwned result(code ? PyEval_EvalCode(reinterpret_cast<PyCodeObject*>(code.get()), names.get(), names.get())
                              : nullptr);
    if (!result) ReportPyError();
}

}  // namespace engine
