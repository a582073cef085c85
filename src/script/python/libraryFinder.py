# Run once, with the folder of the interpreter's standard library in `libraryFolder` and the interpreter's own
# `importerOf`. The scripts' module path doesn't name the library, and what the game brings under the same name comes
# first, however it brings it.

import imp, posix, sys

class LibraryFinder:
    def __init__(self, folders):
        self.folders = folders
        self.names = set()
        for folder in folders:
            for name in posix.listdir(folder):
                if name.endswith(('.py', '.so')):
                    self.names.add(name[:-3])
                elif '.' not in name and posix.access(folder + '/' + name + '/__init__.py', posix.F_OK):
                    self.names.add(name)
        # A game that asks for these means its own.
        self.names -= {'site', 'test', 'user'}

    def find_module(self, name, path=None):
        if path is None and name in self.names and not self.isInGame(name):
            return self

    def isInGame(self, name):
        return (any(finder.find_module(name, None) for finder in sys.meta_path if finder is not self) or
                any(self.isIn(entry, name) for entry in sys.path if isinstance(entry, basestring)))

    def isIn(self, entry, name):
        importer = importerOf(entry)
        try:
            return imp.find_module(name, [entry]) if importer is None else importer.find_module(name)
        except ImportError:
            return False

    def load_module(self, name):
        return imp.load_module(name, *imp.find_module(name, self.folders))

    # What "pkgutil" and "runpy" ask of a loader.

    def locate(self, name):
        file, path, (_, _, kind) = imp.find_module(name, self.folders)
        if file:
            file.close()
        return path, kind

    def is_package(self, name):
        return self.locate(name)[1] == imp.PKG_DIRECTORY

    def get_filename(self, name):
        return self.locate(name)[0] + ('/__init__.py' if self.is_package(name) else '')

    def get_data(self, path):
        with open(path, 'rb') as file:
            return file.read()

    def get_source(self, name):
        path = self.get_filename(name)
        return self.get_data(path) if path.endswith('.py') else None

    def get_code(self, name):
        source = self.get_source(name)
        return None if source is None else compile(source, self.get_filename(name), 'exec', 0, True)

sys.meta_path.append(LibraryFinder([libraryFolder, libraryFolder + '/lib-dynload']))
