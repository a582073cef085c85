#pragma once

#include <cstdarg>
#include <cstdio>
#include <map>
#include <mutex>
#include <string>

namespace Common::Detail {

/// Further log files, each known by its name, opened at its first record and emptied then. Any thread.
class CLogFile {
public:
    /// Never destroyed, like the engine's log.
    static CLogFile* getInstance();

    void Write(const std::string& name, const char* format, ...) __attribute__((format(printf, 3, 4)));
    /// With the date and time before the text.
    void WriteWithTime(const std::string& name, const char* format, ...) __attribute__((format(printf, 3, 4)));

private:
    CLogFile() = default;

    void write(const std::string& name, bool withTime, const char* format, va_list arguments);

    std::mutex _mutex;
    std::map<std::string, std::FILE*> _files;  // Null: it couldn't be opened, and isn't tried again.
};

}  // namespace Common::Detail
