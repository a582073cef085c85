#include "network/http/WorkerQueue.h"

#include <mutex>
#include <queue>
#include <thread>

namespace engine::network {

struct WorkerQueue::Shared {
    std::mutex mutex;
    std::queue<std::function<void()>> tasks;  // The first one is running.

    void work() {
        for (std::unique_lock lock(mutex); !tasks.empty(); tasks.pop()) {
            const std::function<void()> task = std::move(tasks.front());
            lock.unlock();
            task();
            lock.lock();
        }
    }
};

WorkerQueue::WorkerQueue() : _shared(std::make_shared<Shared>()) {}

void WorkerQueue::enqueue(std::function<void()> task) {
    const std::lock_guard lock(_shared->mutex);
    if (_shared->tasks.empty()) std::thread(&Shared::work, _shared).detach();
    _shared->tasks.push(std::move(task));
}

}  // namespace engine::network
