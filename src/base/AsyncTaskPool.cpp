#include "base/AsyncTaskPool.h"

#include "base/Scheduler.h"
#include "base/SpareStack.h"

namespace engine {

static AsyncTaskPool* taskPool = nullptr;

AsyncTaskPool* AsyncTaskPool::getInstance() {
    if (!taskPool) taskPool = new AsyncTaskPool;
    return taskPool;
}

void AsyncTaskPool::destroyInstance() {
    // The pool stays reachable while its workers end, so that what their last tasks enqueue is dropped with the rest.
    delete taskPool;
    taskPool = nullptr;
}

AsyncTaskPool::ThreadTasks::ThreadTasks() : _thread(&ThreadTasks::work, this) {}

AsyncTaskPool::ThreadTasks::~ThreadTasks() {
    std::queue<Task> dropped;
    {
        std::lock_guard lock(_mutex);
        _stop = true;
        dropped.swap(_tasks);
    }
    _changed.notify_all();
    _thread.join();
}

void AsyncTaskPool::ThreadTasks::enqueue(Function task, Function whenDone) {
    {
        std::lock_guard lock(_mutex);
        if (_stop) return;
        _tasks.push({std::move(task), std::move(whenDone)});
    }
    _changed.notify_all();
}

void AsyncTaskPool::ThreadTasks::waitUntilIdle() {
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _tasks.empty() && !_working; });
}

void AsyncTaskPool::ThreadTasks::work() {
    const SpareStack spareStack;  // Readers of nested files run here.
    std::unique_lock lock(_mutex);
    while (true) {
        _changed.wait(lock, [this] { return _stop || !_tasks.empty(); });
        if (_tasks.empty()) return;
        Task task = std::move(_tasks.front());
        _tasks.pop();
        _working = true;
        lock.unlock();

        task.run();
        if (task.whenDone) Scheduler::getMain()->performFunctionInMainThread(std::move(task.whenDone));
        // What the task holds goes before anybody is told that it has ended.
        task = {};

        lock.lock();
        _working = false;
        _changed.notify_all();
    }
}

}  // namespace engine
