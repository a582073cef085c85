#include "platform/MessageBox.h"

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

#include "platform/Host.h"
#include "platform/WindowListener.h"

namespace engine {

namespace {

/// One alert at a time, and none that waits twice: a fault that comes with every frame must not bury the desktop.
class AlertQueue {
public:
    using Alert = std::pair<std::string, std::string>;

    void add(const Alert& alert) {
        const std::lock_guard lock(_mutex);
        if (std::ranges::find(_alerts, alert) != _alerts.end()) return;
        _alerts.push_back(alert);
        if (_alerts.size() == 1) std::thread(&AlertQueue::showAll, this).detach();
    }

private:
    void showAll() {
        for (std::unique_lock lock(_mutex); !_alerts.empty(); _alerts.pop_front()) {
            const auto [message, title] = _alerts.front();
            lock.unlock();
            host::alert(message, title);
            lock.lock();
        }
    }

    std::mutex _mutex;
    std::deque<Alert> _alerts;  // The first is on the screen.
};

}  // namespace

void MessageBox(const std::string& message, const std::string& title) {
    static AlertQueue& queue = *new AlertQueue;  // Never destroyed: the game may end while an alert is open.
    if (windowListener().isGameWindowOpen()) return queue.add({message, title});
    host::alert(message, title);
    std::exit(EXIT_FAILURE);
}

}  // namespace engine
