# Run in "__main__" before the scripts load.

import __builtin__
import gc
import sys
import zipimport

class RollbackImporter:
    """Remembers the interpreter as the scripts find it, to bring it back to that at a restart."""

    libraryFolder = sys.prefix + '/lib/python2.7/'

    def __init__(self):
        self.previousModules = sys.modules.copy()
        self.previousHooks = sys.meta_path[:], sys.path_hooks[:], __builtin__.__import__, sys.excepthook

    def forgetGame(self):
        """The first step. The library stays whole while the game's objects end: a temporary file needs its module to
        delete itself."""
        # First, since whatever the scripts put there stops working with their modules.
        self.restoreInterpreter()
        self.forgetModules(keepLibrary=True)

    def uninstall(self):
        """The last step, after which all is ready for the next scripts."""
        self.collectGarbage()
        self.forgetModules()
        self.collectGarbage()
        self.forgetModules()  # Those that objects imported while they ended.
        zipimport._zip_directory_cache.clear()
        for path, importer in sys.path_importer_cache.items():
            if importer is not None:
                del sys.path_importer_cache[path]
        self.__init__()

    def restoreInterpreter(self):
        sys.settrace(None)
        sys.setprofile(None)
        sys.meta_path[:], sys.path_hooks[:], __builtin__.__import__, sys.excepthook = self.previousHooks
        sys.stdin, sys.stdout, sys.stderr = sys.__stdin__, sys.__stdout__, sys.__stderr__
        sys.argv = ['']
        for name in 'exitfunc', 'last_type', 'last_value', 'last_traceback':
            vars(sys).pop(name, None)

    def forgetModules(self, keepLibrary=False):
        previous = set(map(id, self.previousModules.values()))
        for name, module in sys.modules.items():
            # The interpreter's code and the scripts must share the tables of "copy_reg".
            if name in self.previousModules or name == 'copy_reg':
                continue
            if self.isFromLibrary(module):
                if keepLibrary:
                    continue
                # Parts of the interpreter go on using library modules that they met. A module that nobody names any
                # more empties itself; in a circle it stays whole as long as anything of it is in use.
                module.__itself__ = module
            elif module is not None and id(module) not in previous:
                # Modules and what they hold refer to each other in circles, which only this breaks.
                self.empty(module)
            sys.modules.pop(name, None)

    def isFromLibrary(self, module):
        if not isinstance(module, type(sys)):
            return False
        path = vars(module).get('__file__')
        return path is None or isinstance(path, str) and path.startswith(self.libraryFolder)

    def empty(self, module):
        for attribute in dir(module):
            try:
                delattr(module, attribute)
            except Exception, e:
                print e

    def collectGarbage(self):
        gc.collect()
        for rest in gc.garbage:
            for attribute in dir(rest):
                if not attribute.startswith('__'):
                    try:
                        delattr(rest, attribute)
                    except:
                        pass
        del gc.garbage[:]

g_engineImport = RollbackImporter()
