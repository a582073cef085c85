#include "audio/banks/BankTaskQueue.h"

namespace engine::wwise {

Result BankTaskQueue::run(const BankTask& task) {
    finishAll();
    if (task.begin) task.begin();
    if (task.work) task.work();
    return task.finish();
}

void BankTaskQueue::runInBackground(BankTask task, Done done) {
    _jobs.push_back(std::make_shared<Job>(Job{std::move(task), std::move(done)}));
    if (_jobs.size() == 1) startFirst();
}

void BankTaskQueue::finishAll() {
    while (!isIdle()) {
        _worker.waitUntilIdle();
        finishFirst();
    }
}

void BankTaskQueue::startFirst() {
    const BankTask& task = _jobs.front()->task;
    if (task.begin) task.begin();
    _worker.enqueue(
        task.work ? task.work : [] {},
        [this, job = std::weak_ptr(_jobs.front())] {
            // Else it was finished without waiting for this call, or has gone with the queue.
            if (!job.expired()) finishFirst();
        });
}

void BankTaskQueue::finishFirst() {
    const std::shared_ptr<Job> job = std::move(_jobs.front());
    _jobs.pop_front();
    const Result result = job->task.finish();
    if (!isIdle()) startFirst();
    job->done(result);
}

}  // namespace engine::wwise
