#include "services/WatchTimer.h"

#include <optional>

#include "services/sleepUnlessStopped.h"

namespace engine {

static std::optional<WatchTimer> timer;

WatchTimer& WatchTimer::getInstance() {
    return timer ? *timer : timer.emplace();
}

void WatchTimer::destroyInstance() {
    timer.reset();
}

void WatchTimer::setupThread() {
    if (!_thread.joinable()) _thread = std::jthread([this](const std::stop_token& stop) { count(stop); });
}

void WatchTimer::count(const std::stop_token& stop) {
    for (;;) {
        const int rate = _rate;
        const double step = 1.0 / rate;
        // A step sleeps whole milliseconds, unless that would leave no sleep at all.
        const int milliseconds = 1000 / rate;
        if (!sleepUnlessStopped(milliseconds > 0 ? milliseconds / 1000.0 : step, stop)) return;
        _total += step;
    }
}

}  // namespace engine
