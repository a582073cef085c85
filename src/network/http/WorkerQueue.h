#pragma once

#include <functional>
#include <memory>

namespace engine::network {

/// Runs tasks one after another on a thread that lives while there are any. Unlike the task pool's workers it is never
/// waited for, so its tasks must not use what a restart takes away: they neither log nor ask FileUtils.
class WorkerQueue {
public:
    WorkerQueue();
    void enqueue(std::function<void()> task);

private:
    struct Shared;
    std::shared_ptr<Shared> _shared;
};

}  // namespace engine::network
