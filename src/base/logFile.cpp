#include "base/logFile.h"

#include "base/AsyncTaskPool.h"
#include "base/log.h"

namespace engine {

std::string logFilePath(const std::string& name) {
    if (name.starts_with('/')) return name;
    const std::string folder = logHooks.folder ? logHooks.folder() : std::string();
    return folder.empty() ? folder : folder + name;
}

void performOnLogWorker(const std::function<void()>& work) {
    auto& worker = AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::OTHER);
    if (worker.isWorkerThread()) return work();
    worker.enqueue(work);
    worker.waitUntilIdle();
}

}  // namespace engine
