#include "audio/AudioThread.h"

#include <thread>

#include "base/log.h"

namespace engine {

AudioThread& AudioThread::getInstance() {
    // Never destroyed: it may hang in a call when the process ends.
    static auto* const instance = new AudioThread;
    static const struct AtExit {
        ~AtExit() { instance->end(); }
    } atExit;
    return *instance;
}

AudioThread::AudioThread() {
    std::thread([this] { run(); }).detach();
}

void AudioThread::perform(Task task, Clock::duration delay) {
    const std::lock_guard lock(_mutex);
    _tasks.emplace(Clock::now() + delay, std::move(task));
    _changed.notify_all();
}

void AudioThread::run() {
    std::unique_lock lock(_mutex);
    while (true) {
        const auto next = _tasks.begin();
        if (next != _tasks.end() && next->first <= Clock::now()) {
            auto task = _tasks.extract(next);
            lock.unlock();
            task.mapped()();
            task = {};  // What it held may hand over a task of its own.
            _isHanging = false;
            lock.lock();
        } else if (_isEnding) {
            break;
        } else if (next != _tasks.end()) {
            _changed.wait_until(lock, Clock::time_point(next->first));
        } else {
            _changed.wait(lock);
        }
    }
    _hasEnded = true;
    _changed.notify_all();
}

void AudioThread::noteHanging() {
    if (!_isHanging.exchange(true)) log("Audio::AudioThread - the sound server doesn't answer");
}

/// What is due is still done, if that takes no longer than a moment.
void AudioThread::end() {
    std::unique_lock lock(_mutex);
    _isEnding = true;
    _changed.notify_all();
    _changed.wait_for(lock, patience, [this] { return _hasEnded; });
}

}  // namespace engine
