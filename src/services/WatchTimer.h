#pragma once

#include <atomic>
#include <thread>

namespace engine {

/// Counts time in steps on a thread of its own, so that scripts can compare it with the time that the game has seen.
class WatchTimer {
public:
    static WatchTimer& getInstance();
    /// Ends the thread at once; the next timer begins anew.
    static void destroyInstance();

    void setupThread();
    /// In seconds.
    double getTotal() const { return _total; }
    /// Steps a second, from the next step on; less than 1 is ignored.
    void setRate(int rate) {
        if (rate >= 1) _rate = rate;
    }

private:
    void count(const std::stop_token& stop);

    std::atomic<double> _total = 0;
    std::atomic<int> _rate = 60;
    std::jthread _thread;  // Last: it ends before the rest does.
};

}  // namespace engine
