#include "script/interpreter.h"

#include <sys/time.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "base/log.h"
#include "files/FileUtils.h"
#include "platform/Host.h"
#include "script/PyOwned.h"
#include "script/PyWrapper.h"
#include "script/PythonHold.h"
#include "script/ScriptHostHooks.h"
#include "script/flsImporter.h"
#include "script/python/libraryFinder.py.h"
#include "script/python/restart.py.h"
#include "script/rplstr.h"
#include "script/scriptCalls.h"
#include "script/scriptErrors.h"

namespace engine {

/// What the host holds of the scripts.
struct LoadedScripts {
    PyOwned mainLoop;
    PyOwned initModule;
};
static LoadedScripts& scripts = *new LoadedScripts;  // Never destroyed: the process may end in the middle of a script.

static std::string scriptFolder() {
    return FileUtils::getInstance()->getScriptPath();
}

int64_t GetTimeOfDayMs() {
    timeval now;
    gettimeofday(&now, nullptr);
    return static_cast<int64_t>(now.tv_sec) * 1000 + now.tv_usec / 1000;
}

/// Holds "lib/python2.7": the program's own folder once the client is installed, and before that the one it was built
/// with.
static const std::string& pythonFolder() {
    static const std::string folder = [] {
        const std::string own = host::programFolder();
        return std::filesystem::exists(own + "/lib/python2.7/os.py") ? own : std::string(PYTHON27_HOME);
    }();
    return folder;
}

static void setPythonHome(const std::string& folder) {
    static std::string home;  // The interpreter keeps the pointer.
    home = folder;
    Py_SetPythonHome(home.data());
}

static void setModulePath(const std::vector<std::string>& folders) {
    const PyOwned path(PyList_New(0));
    for (const std::string& folder : folders) {
        PyList_Append(path.get(), PyOwned(PyString_FromString(folder.c_str())).get());
    }
    PySys_SetObject(const_cast<char*>("path"), path.get());
}

/// Runs Python source in a namespace; false when it raised, which is reported.
static bool runSource(const char* source, PyObject* names) {
    const PyOwned result(PyRun_String(source, Py_file_input, names, names));
    if (!result) ReportPyError();
    return bool(result);
}

static PyObject* mainNames() {
    return PyModule_GetDict(PyImport_AddModule("__main__"));
}

static void addLibraryFinder() {
    static PyMethodDef findImporter{"importerOf", [](PyObject*, PyObject* path) { return PyImport_GetImporter(path); },
                                    METH_O, nullptr};
    const PyOwned names(PyDict_New());
    const PyOwned folder(PyString_FromString((pythonFolder() + "/lib/python2.7").c_str()));
    const PyOwned importerOf(PyCFunction_New(&findImporter, nullptr));
    PyDict_SetItemString(names.get(), "__builtins__", PyEval_GetBuiltins());
    PyDict_SetItemString(names.get(), "libraryFolder", folder.get());
    PyDict_SetItemString(names.get(), "importerOf", importerOf.get());
    runSource(libraryFinder_py, names.get());
}

/// Else a unicode text beyond ASCII can be printed where the author has a terminal, and raises where players have none.
static void printInUtf8() {
    for (const char* name : {"stdout", "stderr"}) {
        PyObject* stream = PySys_GetObject(const_cast<char*>(name));
        if (stream && PyFile_Check(stream)) PyFile_SetEncoding(stream, "UTF-8");
    }
}

static void startInterpreter() {
    Py_NoSiteFlag = 1;
    Py_IgnoreEnvironmentFlag = 1;
    setPythonHome(pythonFolder());
    // This becomes sys.executable, which would otherwise be the first "python" on the player's PATH.
    static std::string program = pythonFolder() + "/bin/python2.7";
    Py_SetProgramName(program.data());
    // Without its signal handlers: Ctrl+C ends the program, not a script.
    Py_InitializeEx(0);
    PySys_SetArgvEx(0, nullptr, 0);
    const PyOwned version(PyString_FromFormat("%s, zuZezi", Py_GetVersion()));
    PySys_SetObject(const_cast<char*>("version"), version.get());
    printInUtf8();
    ReportPyError();
    addReplaceableStrings();
    installFlsImporter();
    addLibraryFinder();
}

void StartPython(int typeGroups) {
    std::srand(static_cast<unsigned>(GetTimeOfDayMs()));
    startInterpreter();
    setPythonHome(scriptFolder());
    PythonThread::markStarted();
    if (PythonThread::isThreaded()) {
        PyEval_InitThreads();
        PythonThread::setHeld(true);
    }
    connectWrappers();
    connectErrorReports();
    scriptHostHooks.makeModules(typeGroups);
}

/// False when module "init" can't be imported.
static bool SetupScriptPaths() {
    PyRun_SimpleString("import sys\nimport datetime\nprint datetime.datetime_CAPI");
    ReportPyError();
    setModulePath({scriptFolder(), scriptFolder() + "/data.fls"});
    scripts.initModule = PyOwned(PyImport_ImportModule("init"));
    ReportPyError();
    return bool(scripts.initModule);
}

static void LoadMainModule() {
    if (!SetupScriptPaths()) return;
    const PyOwned module(PyImport_ImportModule("main"));
    if (!module) {
        log("Can't load main");
        ReportPyError();
        return;
    }
    scripts.mainLoop = PyOwned(PyObject_GetAttrString(module.get(), "Loop"));
    if (!scripts.mainLoop) {
        log("Can't get main.Loop");
        ReportPyError();
    }
    CallPyModuleFunc("main", "Start", "", nullptr, "()");
}

static void RunPythonScripts() {
    runSource(restart_py, mainNames());
    LoadMainModule();
}

void LaunchScripts() {
    RunPythonScripts();
    PythonThread::release();
}

void CallMainLoop(double total) {
    const PythonHold hold;
    PythonThread::admitWaitingThreads();
    if (!scripts.mainLoop) return;
    // The script may let go of its loop while that runs.
    const PyOwned loop = PyOwned::share(scripts.mainLoop.get());
    const PyOwned result(PyObject_CallFunction(loop.get(), const_cast<char*>("(d)"), total));
    int code = 0;
    if (!result || (result.get() != Py_None && !PyArg_Parse(result.get(), "i", &code))) {
        ReportPyError();
        return;
    }
    if (code != 0) scriptHostHooks.endGame();
}

void ReleaseMainLoop() {
    const PythonHold hold;
    scripts.mainLoop = {};
}

void RestartScripts() {
    const PythonHold hold;
    const std::string resourceRoot = FileUtils::getInstance()->getResourceRootPath();
    const std::string scriptPath = FileUtils::getInstance()->getScriptPath();
    scripts.mainLoop = {};
    scripts.initModule = {};
    runSource("g_engineImport.forgetGame()", mainNames());
    PyWrapper::clearAllAttributes();
    runSource("g_engineImport.uninstall()", mainNames());
    scriptHostHooks.tearDown();
    FileUtils::getInstance()->setScriptPath(scriptPath);
    FileUtils::getInstance()->setResourceRootPath(resourceRoot);
    setPythonHome(scriptFolder());
    scriptHostHooks.buildUp();
    LoadMainModule();
}

void StopPython() {
    PythonThread::acquire();
    ClearErrorCallback();
    scripts.mainLoop = {};
    scripts.initModule = {};
}

}  // namespace engine
