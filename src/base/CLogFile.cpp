#include "base/CLogFile.h"

#include <ctime>

#include "base/logFile.h"

namespace Common::Detail {

CLogFile* CLogFile::getInstance() {
    static CLogFile* instance = new CLogFile;
    return instance;
}

void CLogFile::write(const std::string& name, bool withTime, const char* format, va_list arguments) {
    std::lock_guard lock(_mutex);
    const auto [entry, isNew] = _files.try_emplace(name);
    if (isNew) entry->second = engine::openLogFile(engine::logFilePath(name), "w");
    std::FILE* file = entry->second;
    if (!file) return;

    if (withTime) {
        const time_t now = std::time(nullptr);
        tm local;
        localtime_r(&now, &local);
        std::fprintf(file, "[%d-%02d-%2d %02d:%02d.%02d] ", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                     local.tm_hour, local.tm_min, local.tm_sec);
    }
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
