#include "script/scriptErrors.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <utility>

#include "base/CLog.h"
#include "base/localTime.h"
#include "base/log.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/py.h"
#include "script/textCipher.h"

namespace engine {

namespace {

struct ErrorFile {
    std::string path;
    std::string key;
    bool isLost = false;  // It couldn't be written, and the log has said so.
};

std::mutex errorFileMutex;
ErrorFile errorFile;

// Script thread only.
PyObject* errorCallback = nullptr;
bool isReportingToCallback = false;

ErrorFile currentErrorFile() {
    std::lock_guard lock(errorFileMutex);
    return errorFile;
}

/// The text of any object, whatever its own conversion does.
std::string textOf(PyObject* object) {
    if (!object) return "None";
    PyOwned text(PyObject_Str(object));
    if (!text) {
        // An exception with Chinese unicode text: its str() can't be made with the interpreter's default encoding.
        PyErr_Clear();
        const PyOwned unicode(PyObject_Unicode(object));
        if (unicode) text = PyOwned(PyUnicode_AsUTF8String(unicode.get()));
    }
    if (!text) {
        PyErr_Clear();
        text = PyOwned(PyObject_Repr(object));
    }
    if (!text || !PyString_Check(text.get())) {
        PyErr_Clear();
        return "?";
    }
    return {PyString_AS_STRING(text.get()), static_cast<size_t>(PyString_GET_SIZE(text.get()))};
}

std::string placeOf(const PyFrameObject& frame, int line) {
    return FormatText("File '%s', line %i ,in '%s'", PyString_AsString(frame.f_code->co_filename), line,
                      PyString_AsString(frame.f_code->co_name));
}

}  // namespace

static void printToScripts(const std::string& line) {
    if (!IsScriptThread()) return;
    const PythonHold hold;
    PyObject* output = PySys_GetObject(const_cast<char*>("stdout"));
    if (output && PyFile_WriteString((line + "\n").c_str(), output) < 0) PyErr_Clear();
}

void connectErrorReports() {
    logHooks.writeErrorFile = [](const char* text, bool enginePrefix) { LogToErrorFile(text, enginePrefix, true); };
    logHooks.scriptStack = GetPyStackInfo;
    logHooks.printToScripts = printToScripts;
}

bool setErrorFile(const std::string& path, const std::string& key) {
    if (!key.empty() && key.size() != 8) return false;
    std::lock_guard lock(errorFileMutex);
    errorFile = {path, key};
    return true;
}

void setErrorCallback(PyObject* callable) {
    const PythonHold hold;
    Py_XINCREF(callable);
    const PyOwned old(std::exchange(errorCallback, callable));
}

void ClearErrorCallback() {
    setErrorCallback(nullptr);
    isReportingToCallback = false;
}

/// The log cuts a long record, and the error itself stands last: after an endless recursion, behind a thousand places.
static void logWhole(std::string_view report) {
    constexpr size_t longest = 16000;
    while (report.size() > longest) {
        const size_t end = report.rfind('\n', longest);
        if (end == report.npos) break;
        log("%.*s", static_cast<int>(end), report.data());
        report.remove_prefix(end + 1);
    }
    log("%.*s", static_cast<int>(report.size()), report.data());
}

bool ReportPyError() {
    PyObject *fetchedType, *fetchedValue, *fetchedTrace;
    PyErr_Fetch(&fetchedType, &fetchedValue, &fetchedTrace);
    const PyOwned type(fetchedType), value(fetchedValue), trace(fetchedTrace);
    if (!type && !value) return false;

    std::string report;
    if (errorCallback || !currentErrorFile().path.empty()) report = localTimeText("[%Y-%m-%e %H:%M.%S]\n");
    if (trace && PyTraceBack_Check(trace.get())) {
        for (auto* entry = reinterpret_cast<PyTracebackObject*>(trace.get()); entry; entry = entry->tb_next) {
            report += placeOf(*entry->tb_frame, entry->tb_lineno) + "\n";
        }
    } else if (PyFrameObject* frame = PyEval_GetFrame()) {
        // The script's call goes on: the error hasn't come back to it yet.
        report += placeOf(*frame, PyFrame_GetLineNumber(frame)) + "\n";
    }
    report += FormatText("%s: %s\n", textOf(type.get()).c_str(), textOf(value.get()).c_str());
    logWhole(report);
    WriteErrorFile(report);
    return true;
}

/// Once for each file: else every report would bring two lines.
static void tellOfLostFile(const std::string& path) {
    {
        std::lock_guard lock(errorFileMutex);
        if (errorFile.path != path || std::exchange(errorFile.isLost, true)) return;
    }
    log("Can't write the script error file %s: %s", path.c_str(), std::strerror(errno));
}

static void appendToErrorFile(const std::string& text) {
    const ErrorFile target = currentErrorFile();
    if (target.path.empty()) return;
    std::string line = text;
    if (!target.key.empty()) {
        DesEncryptToHex(text, line, target.key, "");
        line += '\n';
    }
    std::FILE* file = std::fopen(target.path.c_str(), "a");
    bool isWritten = file && std::fputs(line.c_str(), file) >= 0;
    if (file) isWritten = std::fclose(file) == 0 && isWritten;
    if (!isWritten) tellOfLostFile(target.path);
}

void WriteErrorFile(const std::string& text) {
    appendToErrorFile(text);
    if (!IsScriptThread() || !errorCallback || isReportingToCallback) return;

    isReportingToCallback = true;
    {
        const PythonHold hold;
        // An engine error may be logged while a script error is on its way to its handler.
        PyObject *type, *value, *trace;
        PyErr_Fetch(&type, &value, &trace);
        const PyOwned callback = PyOwned::share(errorCallback);
        if (PyCallable_Check(callback.get())) {
            const PyOwned result(PyObject_CallFunction(callback.get(), const_cast<char*>("(s)"), text.c_str()));
            if (!result) ReportPyError();
        }
        PyErr_Restore(type, value, trace);
    }
    isReportingToCallback = false;
}

void LogToErrorFile(const char* text, bool enginePrefix, bool withTime) {
    if (!text || currentErrorFile().path.empty()) return;
    std::string report = withTime ? localTimeText("[%Y-%m-%e %H:%M.%S]\n") : "";
    if (enginePrefix) report += "Engine:";
    WriteErrorFile(report + text + "\n");
}

void PrintErrorText(const char* text, bool enginePrefix) {
    if (text) log("%s", text);
    LogToErrorFile(text, enginePrefix, true);
}

void LogScriptText(const char* text) {
    if (text) Common::Detail::CLog::getInstance()->Write("%s", text);
}

bool IsScriptThread() {
    return PythonThread::isScriptThread();
}

std::string GetCurStackTrace() {
    PyObject *type, *value, *error;
    PyErr_Fetch(&type, &value, &error);
    std::string text = "Do not have traceback module";
    for (PyFrameObject* frame = PyEval_GetFrame(); frame; frame = frame->f_back) {
        text += "\n" + placeOf(*frame, PyFrame_GetLineNumber(frame));
    }
    if (const PyOwned module(PyImport_ImportModule("traceback")); module) {
        text = "Can not get Traceback!";
        const PyOwned lines(PyObject_CallMethod(module.get(), const_cast<char*>("format_stack"), nullptr));
        if (lines && PyList_Check(lines.get())) {
            text = "Recent Traceback:";
            for (Py_ssize_t i = 0; i < PyList_GET_SIZE(lines.get()); ++i) {
                text += textOf(PyList_GET_ITEM(lines.get(), i));
            }
        }
    }
    PyErr_Restore(type, value, error);
    return text;
}

std::string GetPyStackInfo() {
    if (!IsScriptThread()) return "not in main thread, can not print py stack:\n";
    if (!PythonThread::isStarted()) return "Python not init yet, can not print py stack:\n";
    const PythonHold hold;
    return GetCurStackTrace();
}

const char* FormatTextV(const char* format, va_list arguments) {
    static thread_local char text[4095];
    std::vsnprintf(text, sizeof text, format, arguments);
    return text;
}

const char* FormatText(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const char* text = FormatTextV(format, arguments);
    va_end(arguments);
    return text;
}

}  // namespace engine
