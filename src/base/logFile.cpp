#include "base/logFile.h"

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

std::FILE* openLogFile(const std::string& path, const char* mode) {
    std::FILE* file = std::fopen(path.c_str(), mode);
    if (!file) std::fprintf(stderr, "The log %s can't be written: %s\n", path.c_str(), std::strerror(errno));
    return file;
}

void performOnLogWorker(const std::function<void()>& work) {
    auto& worker = AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::OTHER);
    if (worker.isWorkerThread()) return work();
    worker.enqueue(work);
    worker.waitUntilIdle();
}

}  // namespace engine
