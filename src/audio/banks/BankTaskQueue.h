#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "audio/banks/bankTypes.h"
#include "base/AsyncTaskPool.h"

namespace engine::wwise {

/// A change to what is loaded, in three steps, of which only the last is needed.
struct BankTask {
    /// Looks at what is loaded when the task's turn has come.
    std::function<void()> begin = {};
    /// Reads and decodes, perhaps on the worker.
    std::function<void()> work = {};
    std::function<Result()> finish;
};

/// Carries out tasks strictly in the order in which they were asked for, so that a script may load a bank and prepare
/// its events without waiting in between. Its worker is its own: pictures needn't wait for sounds.
class BankTaskQueue {
public:
    using Done = std::function<void(Result)>;

    /// Here and now, after all that was asked for before.
    Result run(const BankTask& task);
    /// `done` is called on the main thread, in a later frame or by `finishAll`.
    void runInBackground(BankTask task, Done done);
    bool isIdle() const { return _jobs.empty(); }
    void finishAll();

private:
    struct Job {
        BankTask task;
        Done done;
    };

    void startFirst();
    void finishFirst();

    std::deque<std::shared_ptr<Job>> _jobs;  // The first has been started.
    AsyncTaskPool::ThreadTasks _worker;      // Last, so that it has ended before its job goes.
};

}  // namespace engine::wwise
