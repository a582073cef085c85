#include "script/flsImporter.h"

#include <ctime>

#include "base/log.h"
#include "files/flsArchive.h"
#include "script/PyOwned.h"
#include "script/ScriptModule.h"
#include "script/scriptErrors.h"

namespace engine {

/// The interpreter's own module "zipimport", but for what it reads. The order of endings, the check of compiled files
/// and the error texts are the same.
static constexpr const char* importerSource = R"python(
import imp, marshal, posix, sys

class ZipImportError(ImportError):
    pass

_zip_directory_cache = {}

_endings = (('/__init__.pyc', True, True), ('/__init__.pyo', True, True), ('/__init__.py', True, False),
            ('.pyc', False, True), ('.pyo', False, True), ('.py', False, False))

def _isFile(path):
    try:
        return posix.stat(path).st_mode & 0170000 == 0100000
    except OSError:
        return False

def _isFresh(compiled, source):
    """Was it compiled from this source? Archives tell times by two seconds."""
    stored = sum(ord(byte) << 8 * i for i, byte in enumerate(compiled[4:8]))
    return abs(stored - secondsOf(source[5], source[6])) <= 1

class zipimporter(object):
    def __init__(self, path):
        if not path:
            raise ZipImportError('archive path is empty')
        archive, prefix = path, ''
        while not _isFile(archive):
            archive, slash, last = archive.rpartition('/')
            if not slash or not archive:
                raise ZipImportError('not a Zip file')
            if last:
                prefix = last + '/' + prefix
        if archive not in _zip_directory_cache:
            _zip_directory_cache[archive] = readDirectory(archive)
        self.archive, self.prefix, self._files = archive, prefix, _zip_directory_cache[archive]

    def __repr__(self):
        return '<zipimporter object "%s/%s">' % (self.archive, self.prefix)

    def _find(self, name):
        path = self.prefix + name.rpartition('.')[2]
        for ending, package, compiled in _endings:
            if path + ending in self._files:
                yield path + ending, package, compiled

    def find_module(self, name, path=None):
        for found in self._find(name):
            return self

    def _read(self, name):
        return readEntry(self.archive, *self._files[name][1:])

    def _code(self, name):
        for path, package, compiled in self._find(name):
            data = self._read(path)
            if not compiled:
                source = data.replace('\r\n', '\n').replace('\r', '\n') + '\n'
                return compile(source, self.archive + '/' + path, 'exec', 0, True), package, path
            source = self._files.get(path[:-1])
            if data[:4] == imp.get_magic() and (not source or _isFresh(data, source)):
                return marshal.loads(data[8:]), package, path
        raise ZipImportError("can't find module '%s'" % name)

    def get_code(self, name):
        return self._code(name)[0]

    def get_filename(self, name):
        return self.archive + '/' + self._code(name)[2]

    def is_package(self, name):
        for path, package, compiled in self._find(name):
            return package
        raise ZipImportError("can't find module '%s'" % name)

    def get_source(self, name):
        for path, package, compiled in self._find(name):
            source = path[:-1] if compiled else path
            return self._read(source) if source in self._files else None
        raise ZipImportError("can't find module '%s'" % name)

    def get_data(self, path):
        if path.startswith(self.archive + '/'):
            path = path[len(self.archive) + 1:]
        if path not in self._files:
            raise IOError(0, 'Error', path)
        return self._read(path)

    def load_module(self, name):
        code, package, path = self._code(name)
        known = name in sys.modules
        module = sys.modules.setdefault(name, imp.new_module(name))
        module.__loader__ = self
        module.__file__ = self.archive + '/' + path
        if package:
            module.__path__ = [self.archive + '/' + self.prefix + name.rpartition('.')[2]]
        try:
            exec code in module.__dict__
        except:
            if not known:
                del sys.modules[name]
            raise
        return sys.modules[name]

def _install():
    import zipimport
    old = zipimport.zipimporter
    for name, value in globals().items():
        if name != '_install' and not name.startswith('__'):
            setattr(zipimport, name, value)
    sys.path_hooks[:] = [zipimporter if hook is old else hook for hook in sys.path_hooks]
    sys.path_importer_cache.clear()

_install()
)python";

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
    function<secondsOf>("secondsOf"),
    function<[](const std::string& path) { return readDirectory(path); }>("readDirectory"),
    function<[](const std::string& path, unsigned method, unsigned compressedSize, unsigned size, unsigned offset,
                unsigned, unsigned, unsigned checksum) {
        return readEntry(path, {.name = {},
                                .method = static_cast<uint16_t>(method),
                                .checksum = checksum,
                                .compressedSize = compressedSize,
                                .size = size,
                                .offset = offset});
    }>("readEntry"),
};

void installFlsImporter() {
    PyObject* functions = makeScriptModule("_flsarchive", archiveFunctions);
    if (!functions) return static_cast<void>(ReportPyError());
    const PyOwned names(PyDict_Copy(PyModule_GetDict(functions)));
    PyDict_SetItemString(names.get(), "__builtins__", PyEval_GetBuiltins());
    // Under this name it stands in the scripts' error reports.
    const PyOwned code(Py_CompileString(importerSource, "<zipimport>", Py_file_input));
    const PyOwned result(code ? PyEval_EvalCode(reinterpret_cast<PyCodeObject*>(code.get()), names.get(), names.get())
                              : nullptr);
    if (!result) ReportPyError();
}

}  // namespace engine
