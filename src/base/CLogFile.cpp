#include "base/CLogFile.h"

#include "base/localTime.h"
#include "base/logFile.h"

namespace Common::Detail {

CLogFile* CLogFile::getInstance() {
    static CLogFile* instance = new CLogFile;
    return instance;
}

void CLogFile::write(const std::string& name, bool withTime, const char* format, va_list arguments) {
    std::lock_guard lock(_mutex);
    const auto [entry, isNew] = _files.try_emplace(name);
    if (isNew) entry->second = engine::openLogFile(engine::logFilePath(name), false);
    std::FILE* file = entry->second;
    if (!file) return;

    if (withTime) std::fputs(engine::localTimeText("[%Y-%m-%e %H:%M.%S] ").c_str(), file);
    std::vfprintf(file, format, arguments);
    std::fputc('\n', file);
    std::fflush(file);
}

void CLogFile::Write(const std::string& name, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(name, false, format, arguments);
    va_end(arguments);
}

void CLogFile::WriteWithTime(const std::string& name, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(name, true, format, arguments);
    va_end(arguments);
}

}  // namespace Common::Detail
