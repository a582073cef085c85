#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <mutex>

namespace engine {

/// The thread on which sound devices are opened, watched and closed. A sound server that hangs holds such a call for
/// half a minute, and no frame may wait for that.
class AudioThread {
public:
    using Clock = std::chrono::steady_clock;
    using Task = std::function<void()>;

    static AudioThread& getInstance();

    /// Any thread may ask. Tasks run in the order of their times.
    void perform(Task task, Clock::duration delay = {});

    /// What the function gives. When that takes longer than a moment the answer is an empty one, a line in the log says
    /// so, and the late one is dropped. Only the first to ask a hanging server waits so long.
    template <typename Function>
    auto ask(Function function) {
        using Answer = std::invoke_result_t<Function>;
        auto question = std::make_shared<std::packaged_task<Answer()>>(std::move(function));
        std::future<Answer> answer = question->get_future();
        perform([question = std::move(question)] { (*question)(); });
        if (answer.wait_for(_isHanging ? Clock::duration() : patience) == std::future_status::ready)
            return answer.get();
        noteHanging();
        return Answer();
    }

private:
    static constexpr Clock::duration patience = std::chrono::seconds(2);

    AudioThread();
    void run();
    void end();
    void noteHanging();

    std::mutex _mutex;
    std::condition_variable _changed;
    std::multimap<Clock::time_point, Task> _tasks;
    std::atomic<bool> _isHanging = false;
    bool _isEnding = false;
    bool _hasEnded = false;
};

}  // namespace engine
