#include "audio/consoleLog.h"

#include <cstdio>

#include "base/StringUtils.h"

namespace engine {

void consoleLog(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::puts(StringUtils::formatList(format, arguments).c_str());
    va_end(arguments);
}

}  // namespace engine
