#include "files/replaceFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>

namespace engine {

static bool writeAll(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t count = write(file, content.data(), content.size());
        if (count <= 0) return false;
        content.remove_prefix(count);
    }
    return true;
}

bool replaceFile(const std::string& path, std::string_view content, unsigned permissions) {
    static std::atomic<unsigned> number = 0;
    const std::string fresh = path + "." + std::to_string(getpid()) + "." + std::to_string(number++);
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, permissions);
    if (file < 0) return false;
    const bool written = writeAll(file, content);
    if (close(file) == 0 && written && std::rename(fresh.c_str(), path.c_str()) == 0) return true;
    unlink(fresh.c_str());
    return false;
}

}  // namespace engine
