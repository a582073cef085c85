# The interpreter's own module "zipimport", but for what it reads: the functions of "_flsarchive" do that. The order of
# endings, the check of compiled files and the error texts are the same.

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
