#include "base/Scheduler.h"

namespace engine {

Scheduler* Scheduler::getMain() {
    static Scheduler* scheduler = new Scheduler;
    return scheduler;
}

void Scheduler::performFunctionInMainThread(std::function<void()> function) {
    std::lock_guard lock(_performMutex);
    _functionsToPerform.push_back(std::move(function));
}

void Scheduler::update(float) {
    std::vector<std::function<void()>> functions;
    {
        std::lock_guard lock(_performMutex);
        functions.swap(_functionsToPerform);
    }
    for (auto& function : functions) function();
}

}  // namespace engine
