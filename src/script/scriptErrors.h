#pragma once

#include <cstdarg>
#include <string>

#include "base/Ref.h"

// What happens to script errors: a report goes to the log, to the script error file and to the scripts' own callback.

namespace engine {

/// Reports and clears the pending script error; false when there is none. The interpreter must be held.
bool ReportPyError();

/// From here on the engine's log reaches the script error file and knows the script stack.
void connectErrorReports();

/// An empty path switches the file off. With a key every report is enciphered into one line; false, and no change, for
/// a key that isn't 8 bytes long.
bool setErrorFile(const std::string& path, const std::string& key);
/// Called with the text of each report. Null clears it.
void setErrorCallback(PyObject* callable);
void ClearErrorCallback();

// Any thread.
/// Appends a report to the error file and, on the script thread, hands it to the error callback.
void WriteErrorFile(const std::string& text);
/// A line for the error file, if there is one; on request after a line with the time, and behind "Engine:".
void LogToErrorFile(const char* text, bool enginePrefix, bool withTime);
void PrintErrorText(const char* text, bool enginePrefix);
/// To the log file only, not to standard output.
void LogScriptText(const char* text);

/// The present script stack. GetPyStackInfo may be asked on any thread, and takes the interpreter itself.
std::string GetCurStackTrace();
std::string GetPyStackInfo();
bool IsScriptThread();

/// Formatted text that stays valid until the same thread formats the next one. At most 4094 characters remain.
const char* FormatText(const char* format, ...) __attribute__((format(printf, 1, 2)));
const char* FormatTextV(const char* format, va_list arguments);

}  // namespace engine
