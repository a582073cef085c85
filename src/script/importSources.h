#pragma once

namespace engine {

/// Run in "__main__" before the scripts load: remembers which modules there are, to forget all others at a restart.
constexpr const char* rollbackImporterSource = R"python(
import __builtin__
import sys

class RollbackImporter:
    def __init__(self):
        self.previousModules = sys.modules.copy()

    def addWithImports(self, name, found):
        if name in sys.modules and name not in found:
            found.add(name)
            for value in vars(sys.modules[name] or sys).values():
                kind = '__name__' if isinstance(value, type(sys)) else '__module__'
                self.addWithImports(getattr(value, kind, None), found)

    def uninstall(self):
        # The interpreter's own code goes on using these library modules, even when scripts import them anew.
        inUse = set()
        for name in sys.modules.keys():
            if name in ('_strptime', 'locale') or name.startswith('encodings.'):
                self.addWithImports(name, inUse)

        for name, module in sys.modules.copy().items():
            if name in self.previousModules:
                continue
            if module is not None and name not in inUse:
                # Modules and what they hold refer to each other in circles, which only this breaks.
                for attribute in dir(module):
                    try:
                        delattr(module, attribute)
                    except Exception, e:
                        print e
            del sys.modules[name]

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

        if hasattr(sys, 'exitfunc'):
            del sys.exitfunc
        sys.stdin, sys.stdout, sys.stderr = sys.__stdin__, sys.__stdout__, sys.__stderr__
        sys.argv = ['']

global g_engineImport
g_engineImport = RollbackImporter()
)python";

/// Run in "__main__" at a restart.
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

/// Run once, with the folder of the interpreter's own C modules in `libraryFolder`. The scripts' module path doesn't
/// name it, and what the game brings under the same name comes first.
constexpr const char* libraryFinderSource = R"python(
import imp, posix, sys, zipimport

class LibraryFinder:
    def __init__(self, folder):
        self.folder = folder
        self.names = [name[:-3] for name in posix.listdir(folder) if name.endswith('.so')]

    def find_module(self, name, path=None):
        if path is None and name in self.names and not self.isInGame(name):
            return self

    def isInGame(self, name):
        for entry in sys.path:
            try:
                if zipimport.zipimporter(entry).find_module(name):
                    return True
            except ImportError:
                try:
                    imp.find_module(name, [entry])
                    return True
                except ImportError:
                    pass
        return False

    def load_module(self, name):
        if name in sys.modules:
            return sys.modules[name]
        return imp.load_module(name, *imp.find_module(name, [self.folder]))

sys.meta_path.append(LibraryFinder(libraryFolder))
)python";

}  // namespace engine
