#pragma once

#include <atomic>
#include <memory>
#include <utility>
#include <vector>

#include "base/Scheduler.h"
#include "network/whenScriptsEnd.h"

namespace engine {

/// A worker's way back to whoever waits for it: callbacks, or a retained object. That `Receiver` is touched and let go
/// of on the main thread alone, however long the worker takes, so nobody has to wait for a worker to end.
template <typename Receiver>
class Errand {
public:
    explicit Errand(Receiver receiver) : _state(std::make_shared<State>()) { _state->receiver = std::move(receiver); }

    // Any thread. `message` gets the receiver on the main thread, unless the errand is over by then.
    bool isOver() const { return _state->over; }
    void tell(auto message) const {
        Scheduler::getMain()->performFunctionInMainThread([errand = *this, message = std::move(message)] {
            if (!errand.isOver())
                message(Receiver(errand._state->receiver));  // A copy: the message may end the errand.
        });
    }
    /// The last message.
    void finish(auto message) const {
        Scheduler::getMain()->performFunctionInMainThread([errand = *this, message = std::move(message)]() mutable {
            if (!errand.isOver()) message(errand.end());
        });
    }

    /// Main thread.
    Receiver end() const {
        _state->over = true;
        return std::exchange(_state->receiver, {});
    }

private:
    struct State {
        std::atomic<bool> over = false;
        Receiver receiver;
    };
    std::shared_ptr<State> _state;
};

/// The errands that are under way for somebody; they end with it. Main thread.
template <typename Receiver>
class Errands {
public:
    /// Those that end with the scripts.
    static Errands& ofScripts() {
        static Errands* const errands = [] {
            whenScriptsEnd([] { ofScripts().endAll(); });
            return new Errands;
        }();
        return *errands;
    }
    ~Errands() { endAll(); }

    Errand<Receiver> start(Receiver receiver) {
        std::erase_if(_errands, [](const Errand<Receiver>& errand) { return errand.isOver(); });
        return _errands.emplace_back(std::move(receiver));
    }
    /// Gives those who were still waiting.
    std::vector<Receiver> endAll() {
        std::vector<Receiver> waiting;
        for (const auto& errand : std::exchange(_errands, {})) {
            if (!errand.isOver()) waiting.push_back(errand.end());
        }
        return waiting;
    }

private:
    std::vector<Errand<Receiver>> _errands;
};

}  // namespace engine
