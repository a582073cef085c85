#pragma once

#include <string>

namespace engine {

/// To standard output and "EngineLog.txt".
void log(const char* format, ...) __attribute__((format(printf, 1, 2)));
/// The same, and to the script error file when one is set.
void logError(const char* format, ...) __attribute__((format(printf, 1, 2)));
/// Only while the setting "gl_err_check" is on.
void logDebug(const char* format, ...) __attribute__((format(printf, 1, 2)));
void logDebugError(const char* format, ...) __attribute__((format(printf, 1, 2)));

}  // namespace engine
