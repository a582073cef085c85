#include "base/CLog.h"
#include "base/log.h"
#include "bindings/modules/modules.h"
#include "script/PyOwned.h"
#include "script/ScriptModule.h"
#include "script/scriptErrors.h"

namespace engine {

static void colorPrint(const char*, const char* text, Opt<bool, false> outputStdErr) {
    log("%s", text);
    if (outputStdErr) LogToErrorFile(text, false, false);
}

static PyObject* setStdErr(const char* path, Opt<const char*> key) {
    if (setErrorFile(path, key.value ? key.value : "")) Py_RETURN_NONE;
    PyErr_SetString(PyExc_ValueError, "the key must be 8 bytes long");
    return nullptr;
}

static PyObject* reloadModule(const char* name) {
    const PyOwned module(PyImport_ImportModule(name));
    const PyOwned reloaded(module ? PyImport_ReloadModule(module.get()) : nullptr);
    return reloaded ? toScript(1) : nullptr;
}

static constexpr ScriptMethod debugMethods[] = {
    function<LogScriptText>("Print(text)"),
    function<LogScriptText>("PrintToFile(text)"),
    function<[](const char* text) { PrintErrorText(text, false); }>("PrintError(text)"),
    function<colorPrint>("ColorPrint(color, text)", "outputStdErr"),
    function<[](const char*, const char*) {}>("Output(category, text)"),
    function<[](const char* name, Opt<bool, false> append) {
        Common::Detail::CLog::getInstance()->SetStdOut(name, append);
    }>("SetStdOut(file)", "append"),
    function<setStdErr>("SetStdErr(file)", "key"),
    function<[] { return ""; }>("WaitInput"),
    function<reloadModule>("ReloadModule(name)"),
    function<[](PyObject* callback) { setErrorCallback(callback == Py_None ? nullptr : callback); }>(
        "SetErrorCallback(callback)"),
    function<[](AnyArguments) { return GetCurStackTrace(); }>("GetCurPyStack"),
    function<[](bool) {}>("ShowConsole(shown)"),
    function<[] {}>("UsbSocket_Initialize"),
    function<[] { return true; }>("UsbSocket_IsReady"),
};

void makeDebugModule() {
    makeScriptModule("C_debug", debugMethods);
}

}  // namespace engine
