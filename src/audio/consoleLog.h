#pragma once

namespace engine {

/// A line to standard output only: what effects and music tell of their work is too much for the log file.
void consoleLog(const char* format, ...) __attribute__((format(printf, 1, 2)));

}  // namespace engine
