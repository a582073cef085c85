#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "base/Ref.h"

namespace engine {

/// Runs update functions, timers and the work other threads hand over, once a frame.
class Scheduler : public Ref {
public:
    /// The Director's scheduler, made on first use.
    static Scheduler* getMain();

    void update(float dt);
    /// Any thread: the function runs on the main thread at the end of the next update.
    void performFunctionInMainThread(std::function<void()> function);

private:
    std::mutex _performMutex;
    std::vector<std::function<void()>> _functionsToPerform;
};

}  // namespace engine
