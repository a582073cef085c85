#include "files/FileReplacement.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <utility>

namespace engine {

static std::string freshNameBeside(const std::string& path) {
    static std::atomic<unsigned> number = 0;
    return path + "." + std::to_string(getpid()) + "." + std::to_string(number++);
}

FileReplacement::FileReplacement(std::string path, unsigned permissions)
    : _path(std::move(path)),
      _fresh(freshNameBeside(_path)),
      _file(open(_fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, permissions)),
      _ok(_file >= 0) {}

FileReplacement::~FileReplacement() {
    if (_file < 0) return;
    close(_file);
    unlink(_fresh.c_str());
}

bool FileReplacement::write(std::string_view content) {
    while (_ok && !content.empty()) {
        const ssize_t count = ::write(_file, content.data(), content.size());
        _ok = count > 0;
        if (_ok) content.remove_prefix(count);
    }
    return _ok;
}

bool FileReplacement::finish() {
    if (_file < 0) return false;
    _ok = close(std::exchange(_file, -1)) == 0 && _ok && std::rename(_fresh.c_str(), _path.c_str()) == 0;
    if (!_ok) unlink(_fresh.c_str());
    return _ok;
}

}  // namespace engine
