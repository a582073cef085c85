#include "base/logFile.h"

#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "base/AsyncTaskPool.h"
#include "base/log.h"

namespace engine {

std::string logFilePath(const std::string& name) {
    if (name.starts_with('/')) return name;
    const std::string folder = logHooks.folder ? logHooks.folder() : std::string();
    return folder.empty() ? folder : folder + name;
}

/// True while another client of the game, or another log of this one, writes into the file.
static bool isInUse(int file) {
    return flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

std::FILE* openLogFile(const std::string& path, bool append) {
    std::FILE* file = std::fopen(path.c_str(), "ae");
    if (!file) {
        std::fprintf(stderr, "The log %s can't be written: %s\n", path.c_str(), std::strerror(errno));
        return nullptr;
    }
    const int number = fileno(file);
    if (!append && !isInUse(number) && ftruncate(number, 0) != 0) std::perror("The log can't be emptied");
    flock(number, LOCK_SH);
    // A record is written at once, so that those of two clients don't mix.
    std::setvbuf(file, nullptr, _IOFBF, 1 << 15);
    return file;
}

void performOnLogWorker(const std::function<void()>& work) {
    auto& worker = AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::OTHER);
    if (worker.isWorkerThread()) return work();
    worker.enqueue(work);
    worker.waitUntilIdle();
}

}  // namespace engine
