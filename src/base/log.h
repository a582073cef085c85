#pragma once

#include <cstdarg>
#include <string>

namespace engine {

// Any thread may log. A text is cut after 16380 characters.

/// To standard output and "EngineLog.txt".
void log(const char* format, ...) __attribute__((format(printf, 1, 2)));
void logWithArgs(const char* format, va_list arguments);
/// The same, and to the script error file when one is set.
void logError(const char* format, ...) __attribute__((format(printf, 1, 2)));

/// For a place that wants a log function when nothing is to be logged.
inline void NullLog(const char*, ...) {}

/// These two write only while the setting "gl_err_check" is on.
void logDebug(const char* format, ...) __attribute__((format(printf, 1, 2)));
void logDebugError(const char* format, ...) __attribute__((format(printf, 1, 2)));
bool isGLErrorCheckEnabled();
void setGLErrorCheckEnabled(bool enabled);

/// Reports a GL error, which is the first argument after the format. Out of memory also raises a memory warning.
void GetGLErrorAndFormatPrint(const char* format, ...) __attribute__((format(printf, 1, 2)));

/// Prints a line through the scripts' own standard output; false while that is off, as it is at first.
bool logToPython(const char* format, ...) __attribute__((format(printf, 1, 2)));
void setLogToPythonEnabled(bool enabled);

/// Around a query to a download library, which must not meet the log's worker.
void enterNetworkInfoSection();
void leaveNetworkInfoSection();
bool isInNetworkInfoSection();

/// What the log needs of the rooms below. Each fills its own when it starts.
struct LogHooks {
    /// Where log files go, with a "/" at the end; empty while unknown, and then no file is opened.
    std::string (*folder)() = nullptr;
    void (*writeErrorFile)(const char* text, bool enginePrefix) = nullptr;
    std::string (*scriptStack)() = nullptr;
    void (*printToScripts)(const std::string& line) = nullptr;
    /// Called on the main thread.
    void (*memoryWarning)() = nullptr;
};
extern LogHooks logHooks;

}  // namespace engine
