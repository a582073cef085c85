#include "base/CLog.h"

#include <algorithm>
#include <cstdarg>
#include <cstdint>

#include "base/StringUtils.h"
#include "base/localTime.h"
#include "base/logFile.h"

namespace Common::Detail {

static constexpr size_t longestName = 259;

CLog* CLog::getInstance() {
    static CLog* instance = new CLog;
    return instance;
}

/// With the mutex held.
void CLog::open() {
    const std::string path = engine::logFilePath(_name);
    if (path.empty()) return;
    _file = engine::openLogFile(path, _append);
    _tried = true;
    if (_file) std::fputs(_early.c_str(), _file);
    _early.clear();
}

void CLog::Clear() {
    engine::performOnLogWorker([this] {
        std::lock_guard lock(_mutex);
        if (_file) std::fclose(_file);
        _file = nullptr;
        _early.clear();
        _tried = false;
        open();
    });
}

void CLog::SetStdOut(const std::string& name, bool append) {
    {
        std::lock_guard lock(_mutex);
        if (name == _name) return;
        _name = name.substr(0, longestName);
        _append = append;
    }
    Clear();
}

int CLog::Write(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const std::string record =
        engine::localTimeText("[%H:%M.%S] ") + engine::StringUtils::formatList(format, arguments) + '\n';
    va_end(arguments);
    if (!_tried && !engine::logFilePath("").empty()) {
        engine::performOnLogWorker([this] {
            std::lock_guard lock(_mutex);
            if (!_tried) open();
        });
    }
    std::lock_guard lock(_mutex);
    if (!_tried) _early += record;
    if (!_file) return -1;
    std::fputs(record.c_str(), _file);
    std::fflush(_file);
    return 0;
}

static std::string hexDump(const uint8_t* bytes, size_t size) {
    constexpr size_t width = 16;
    std::string text;
    for (size_t done = 0; done < size;) {
        // A row ends where the address does, so the first and the last may have gaps.
        const size_t before = reinterpret_cast<uintptr_t>(bytes + done) % width;
        const size_t count = std::min(width - before, size - done);
        const size_t after = width - before - count;

        text.append(3 * before, ' ');
        for (size_t i = 0; i < count; ++i) {
            char hex[4];
            std::snprintf(hex, sizeof(hex), "%02x ", bytes[done + i]);
            text += hex;
        }
        text.append(3 * after, ' ').append(" [").append(before, ' ');
        for (size_t i = 0; i < count; ++i) text += bytes[done + i] > 0x1F ? static_cast<char>(bytes[done + i]) : '.';
        text.append(after, ' ').append("]\n");
        done += count;
    }
    return text + "\n";
}

void CLog::Dump(const void* address, size_t size) {
    engine::performOnLogWorker([=, this] {
        std::lock_guard lock(_mutex);
        if (!_file) return;
        std::fputs(hexDump(static_cast<const uint8_t*>(address), size).c_str(), _file);
        std::fflush(_file);
    });
}

}  // namespace Common::Detail
