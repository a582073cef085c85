#include "base/log.h"

#include <cstdarg>
#include <cstdio>

namespace engine {

static void writeLine(const char* format, va_list arguments) {
    char text[16384];
    vsnprintf(text, 16381, format, arguments);
    fputs(text, stdout);
    fputc('\n', stdout);
    fflush(stdout);
}

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    writeLine(format, arguments);
    va_end(arguments);
}

void logError(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    writeLine(format, arguments);
    va_end(arguments);
}

void logDebug(const char*, ...) {}
void logDebugError(const char*, ...) {}

}  // namespace engine
