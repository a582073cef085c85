#pragma once

#include <atomic>
#include <cstdio>
#include <mutex>
#include <string>

namespace Common::Detail {

/// The engine's log file: "EngineLog.txt", emptied at every start, until a script names another. Any thread.
class CLog {
public:
    /// Never destroyed: anything may log until the process ends, and every record is flushed.
    static CLog* getInstance();

    /// One record with the time before it; -1 when no file is open.
    int Write(const char* format, ...) __attribute__((format(printf, 2, 3)));
    /// The bytes in hex and as text, in rows that follow the address.
    void Dump(const void* address, size_t size);
    /// Goes on in another file; the name of the current one changes nothing.
    void SetStdOut(const std::string& name, bool append);
    /// Closes the file and opens it again.
    void Clear();

private:
    CLog() = default;

    void open();

    std::mutex _mutex;
    std::string _name = "EngineLog.txt";
    bool _append = false;
    std::FILE* _file = nullptr;
    std::string _early;  // Records that came before the folder for log files was known.
    // Also after a failure: that isn't repeated at every record.
    std::atomic<bool> _tried = false;
};

}  // namespace Common::Detail
