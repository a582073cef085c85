#pragma once

namespace engine {

/// Run in "__main__" before the scripts load: remembers which modules there are, to forget all others at a restart.
constexpr const char* rollbackImporterSource = R"python(
import __builtin__
import sys

class RollbackImporter:
    # The interpreter's own code goes on using these library modules, even when scripts import them anew.
    remembered = ('_elementtree', '_strptime', 'copy', 'json.decoder', 'locale', 'pyexpat', 'xml.etree.ElementPath',
                  'xml.etree.ElementTree')
    libraryFolder = sys.prefix + '/lib/python2.7/'

    def __init__(self):
        self.previousModules = sys.modules.copy()
        self.previousHooks = sys.meta_path[:], sys.path_hooks[:], __builtin__.__import__, sys.excepthook

    def addWithImports(self, name, found):
        module = sys.modules.get(name) if isinstance(name, str) else None
        if not isinstance(module, type(sys)) or name in found or name in self.previousModules:
            return
        found[name] = module
        for value in vars(module).values():
            kind = '__name__' if isinstance(value, type(sys)) else '__module__'
            self.addWithImports(getattr(value, kind, None), found)

    def modulesInUse(self):
        modules = self.previousModules.values()
        for name, module in sys.modules.items():
            if name in self.remembered or name.startswith('encodings.'):
                found = {}
                self.addWithImports(name, found)
                if found:
                    # A module that ends empties itself. These last as long as anything of the first one is held.
                    module.__needed__ = found
                    modules += found.values()
        return modules

    def isFromLibrary(self, module):
        if not isinstance(module, type(sys)):
            return False
        path = vars(module).get('__file__')
        return path is None or isinstance(path, str) and path.startswith(self.libraryFolder)

    def forgetModules(self, keepLibrary=False):
        inUse = set(map(id, self.modulesInUse()))
        for name, module in sys.modules.items():
            # The interpreter's code and the scripts must share the tables of "copy_reg".
            if name in self.previousModules or name == 'copy_reg' or keepLibrary and self.isFromLibrary(module):
                continue
            if module is not None and id(module) not in inUse:
                # Modules and what they hold refer to each other in circles, which only this breaks.
                for attribute in dir(module):
                    try:
                        delattr(module, attribute)
                    except Exception, e:
                        print e
            sys.modules.pop(name, None)

    def collectGarbage(self):
        import gc
        gc.collect()
        for rest in gc.garbage:
            for attribute in dir(rest):
                if not attribute.startswith('__'):
                    try:
                        delattr(rest, attribute)
                    except:
                        pass
        del gc.garbage[:]

    def restoreInterpreter(self):
        sys.settrace(None)
        sys.setprofile(None)
        sys.meta_path[:], sys.path_hooks[:], __builtin__.__import__, sys.excepthook = self.previousHooks
        sys.stdin, sys.stdout, sys.stderr = sys.__stdin__, sys.__stdout__, sys.__stderr__
        sys.argv = ['']
        for name in 'exitfunc', 'last_type', 'last_value', 'last_traceback':
            vars(sys).pop(name, None)

    def forgetGame(self):
        # First, since whatever the scripts put there stops working with their modules.
        self.restoreInterpreter()
        self.forgetModules(keepLibrary=True)

    def uninstall(self):
        self.collectGarbage()
        self.forgetModules()
        self.collectGarbage()
        self.forgetModules()  # Those that objects imported while they ended.

global g_engineImport
g_engineImport = RollbackImporter()
)python";

/// Run in "__main__" at a restart, first. The library stays whole while the game's objects end: a temporary file needs
/// its module to delete itself.
constexpr const char* forgetGameSource = R"python(
if g_engineImport:
    g_engineImport.forgetGame()
)python";

/// Run in "__main__" at a restart, last.
constexpr const char* unloadScriptsSource = R"python(
global g_engineImport
if g_engineImport:
    g_engineImport.uninstall()

import zipimport
zipimport._zip_directory_cache.clear()
for path in sys.path_importer_cache.keys():
    if sys.path_importer_cache[path] is not None:
        del sys.path_importer_cache[path]

g_engineImport = RollbackImporter()
)python";

/// Run once, with the folder of the interpreter's standard library in `libraryFolder` and the interpreter's own
/// `importerOf`. The scripts' module path doesn't name the library, and what the game brings under the same name comes
/// first, however it brings it.
constexpr const char* libraryFinderSource = R"python(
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
)python";

}  // namespace engine
