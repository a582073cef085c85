#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <queue>
#include <thread>

namespace engine {

/// Work off the main thread: one worker for each type of task, which runs them in order. Workers get copies of what
/// they need; the scene, textures, caches and scripts are touched only in `whenDone`.
class AsyncTaskPool {
public:
    enum class TaskType {
        IO,       ///< Loading and decoding of files.
        NETWORK,  ///< Downloads.
        OTHER,    ///< The log's files.
    };
    using Function = std::function<void()>;

    class ThreadTasks {
    public:
        ThreadTasks();
        /// Waits for the task that runs and drops the others.
        ~ThreadTasks();

        void enqueue(Function task, Function whenDone = {});
        /// Returns when the last task has ended. Not for the worker itself.
        void waitUntilIdle();
        bool isWorkerThread() const { return std::this_thread::get_id() == _thread.get_id(); }

    private:
        struct Task {
            Function run;
            Function whenDone;
        };

        void work();

        std::mutex _mutex;
        std::condition_variable _changed;
        std::queue<Task> _tasks;
        bool _working = false;
        bool _stop = false;
        std::thread _thread;  // Last: it starts with everything else in place.
    };

    /// The first call comes from the main thread.
    static AsyncTaskPool* getInstance();
    static void destroyInstance();

    /// `whenDone` runs on the main thread, in the first scheduler update after the task has ended.
    void enqueue(TaskType type, Function task, Function whenDone = {}) {
        tasks(type).enqueue(std::move(task), std::move(whenDone));
    }
    ThreadTasks& tasks(TaskType type) { return _threads[static_cast<int>(type)]; }

private:
    ThreadTasks _threads[3];
};

}  // namespace engine
