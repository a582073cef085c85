#include "base/Scheduler.h"

#include <algorithm>
#include <iterator>

#include "base/TimerTargetCallback.h"

// Anything that runs here may schedule, unschedule and even update again. So nothing that is being run or walked is
// erased: update functions are marked and go when the outermost update ends, timers when their target's turn does.

namespace engine {

Scheduler::Scheduler() {
    _functionsToPerform.reserve(30);
}

Scheduler::~Scheduler() {
    unscheduleAll();
}

/// It holds a reference, which outlives main().
static std::atomic<Scheduler*>& mainScheduler() {
    static std::atomic<Scheduler*> scheduler = new Scheduler;
    return scheduler;
}

Scheduler* Scheduler::getMain() {
    return mainScheduler();
}

void Scheduler::setMain(Scheduler* scheduler) {
    scheduler->retain();
    const auto old = RefPtr<Scheduler>::adopt(mainScheduler().exchange(scheduler));
    old->performHandedOverFunctions();
}

void Scheduler::update(float dt) {
    ++_runningUpdates;
    const float scaled = _timeScale != 1.0f ? dt * _timeScale : dt;
    runUpdateFunctions(scaled);
    runTimers(dt, scaled);
    --_runningUpdates;
    eraseMarkedUpdates();
    performHandedOverFunctions();
}

// Update functions

void Scheduler::runUpdateFunctions(float dt) {
    for (UpdateList& list : _updates) {
        for (auto entry = list.begin(); entry != list.end();) {
            // The next one is settled before the call: a function may schedule others without end.
            const auto next = std::next(entry);
            if (!entry->paused && !entry->markedForDeletion) entry->callback(dt);
            entry = next;
        }
    }
}

void Scheduler::schedulePerFrame(Callback callback, void* target, int priority, bool paused) {
    if (const auto found = _updateTargets.find(target); found != _updateTargets.end()) {
        UpdateEntry& entry = *found->second;
        if (entry.priority == priority || _runningUpdates) {
            entry.markedForDeletion = false;
            entry.paused = paused;
            return;
        }
        eraseUpdate(found->second);
    }
    UpdateList& list = updateList(priority);
    // From the back: most targets share a priority, and a new one goes after its equals.
    auto position = list.end();
    while (position != list.begin() && std::prev(position)->priority > priority) --position;
    _updateTargets[target] = list.insert(position, UpdateEntry{std::move(callback), target, priority, paused});
}

void Scheduler::unscheduleUpdate(void* target, bool finalRemoval) {
    const auto found = _updateTargets.find(target);
    if (found == _updateTargets.end()) return;
    if (finalRemoval) found->second->paused = true;
    if (!_runningUpdates) return eraseUpdate(found->second);
    found->second->markedForDeletion = true;
    _hasMarkedUpdates = true;
}

void Scheduler::eraseUpdate(UpdateList::iterator entry) {
    _updateTargets.erase(entry->target);
    updateList(entry->priority).erase(entry);
}

void Scheduler::eraseMarkedUpdates() {
    if (!_hasMarkedUpdates || _runningUpdates) return;
    _hasMarkedUpdates = false;
    for (UpdateList& list : _updates) {
        for (auto entry = list.begin(); entry != list.end();) {
            const auto current = entry++;
            if (current->markedForDeletion) eraseUpdate(current);
        }
    }
}

// Timers

void Scheduler::runTimers(float dt, float scaled) {
    for (auto entry = _timers.begin(); entry != _timers.end();) {
        // A running one means that a timer's function has called for this update.
        if (!entry->paused && !entry->running) runTimersOf(*entry, dt, scaled);
        const auto current = entry++;
        if (current->timers.empty() && !current->running) eraseTimerTarget(current);
    }
}

void Scheduler::runTimersOf(TimerTargetEntry& entry, float dt, float scaled) {
    entry.running = true;
    for (entry.runningIndex = 0; entry.runningIndex < std::ssize(entry.timers); ++entry.runningIndex) {
        Timer* timer = entry.timers[entry.runningIndex];
        timer->update(timer->isNoTimeScale() ? dt : scaled);
        if (!entry.removedWhileRunning.empty()) std::exchange(entry.removedWhileRunning, {});
    }
    entry.running = false;
}

void Scheduler::addTimer(RefPtr<Timer> timer, void* target, bool paused) {
    const auto [found, isNew] = _timerTargets.try_emplace(target);
    if (isNew) found->second = _timers.emplace(_timers.end(), target);
    TimerTargetEntry& entry = *found->second;
    if (entry.timers.empty()) entry.paused = paused;
    timer->_scheduler = this;
    timer->_target = target;
    entry.timers.push_back(std::move(timer));
}

void Scheduler::removeTimer(Timer* timer) {
    const auto found = _timerTargets.find(timer->_target);
    if (found == _timerTargets.end()) return;
    const auto& timers = found->second->timers;
    const auto position = std::find(timers.begin(), timers.end(), timer);
    if (position != timers.end()) eraseTimers(found->second, position - timers.begin(), 1);
}

void Scheduler::eraseTimers(TimerTargetList::iterator entry, ptrdiff_t first, ptrdiff_t count) {
    const auto begin = entry->timers.begin() + first;
    std::vector<RefPtr<Timer>> removed(std::make_move_iterator(begin), std::make_move_iterator(begin + count));
    entry->timers.erase(begin, begin + count);
    for (Timer* timer : removed) {
        timer->_scheduler = nullptr;
        timer->_target = nullptr;
    }
    if (entry->running) {
        entry->runningIndex -= std::clamp<ptrdiff_t>(entry->runningIndex - first + 1, 0, count);
        std::move(removed.begin(), removed.end(), std::back_inserter(entry->removedWhileRunning));
    } else if (entry->timers.empty()) {
        eraseTimerTarget(entry);
    }
    // The removed timers are released only now, with all in order: the death of one may run script code.
}

void Scheduler::eraseTimerTarget(TimerTargetList::iterator entry) {
    _timerTargets.erase(entry->target);
    _timers.erase(entry);
}

void Scheduler::schedule(Callback callback, void* target, float interval, uint32_t repeat, float delay, bool paused,
                         const std::string& key) {
    auto* timer = findTimer<TimerTargetCallback>(target, [&](auto& other) { return other.getKey() == key; });
    if (timer) return timer->setInterval(interval);
    timer = new TimerTargetCallback(std::move(callback), key);
    timer->setupTimerWithInterval(interval, repeat, delay);
    addTimer(RefPtr<Timer>::adopt(timer), target, paused);
}

void Scheduler::scheduleSelector(Selector selector, Ref* target, float interval, uint32_t repeat, float delay,
                                 bool paused) {
    auto* timer = findTimer<TimerTargetSelector>(target, [=](auto& other) { return other.getSelector() == selector; });
    if (timer) return timer->setInterval(interval);
    timer = new TimerTargetSelector(selector);
    timer->setupTimerWithInterval(interval, repeat, delay);
    addTimer(RefPtr<Timer>::adopt(timer), target, paused);
}

void Scheduler::unscheduleKey(const std::string& key, void* target) {
    auto* timer = findTimer<TimerTargetCallback>(target, [&](auto& other) { return other.getKey() == key; });
    if (timer) removeTimer(timer);
}

void Scheduler::unscheduleSelector(Selector selector, Ref* target) {
    auto* timer = findTimer<TimerTargetSelector>(target, [=](auto& other) { return other.getSelector() == selector; });
    if (timer) removeTimer(timer);
}

bool Scheduler::isScheduledByKey(const std::string& key, void* target) const {
    return findTimer<TimerTargetCallback>(target, [&](auto& other) { return other.getKey() == key; });
}

bool Scheduler::isScheduled(Selector selector, Ref* target) const {
    return findTimer<TimerTargetSelector>(target, [=](auto& other) { return other.getSelector() == selector; });
}

// Both

void Scheduler::unscheduleAllForTarget(void* target, bool finalRemoval) {
    if (const auto found = _timerTargets.find(target); found != _timerTargets.end()) {
        const auto entry = found->second;
        if (finalRemoval) entry->paused = true;
        eraseTimers(entry, 0, std::ssize(entry->timers));
    }
    unscheduleUpdate(target, finalRemoval);
}

void Scheduler::unscheduleAllWithMinPriority(int minPriority) {
    std::vector<void*> targets;
    for (const auto& entry : _timers) targets.push_back(entry.target);
    for (void* target : targets) unscheduleAllForTarget(target);

    targets.clear();
    for (const auto& [target, entry] : _updateTargets) {
        if (entry->priority >= minPriority) targets.push_back(target);
    }
    for (void* target : targets) unscheduleUpdate(target);
}

void Scheduler::pauseTarget(void* target) {
    if (const auto found = _timerTargets.find(target); found != _timerTargets.end()) found->second->paused = true;
    if (const auto found = _updateTargets.find(target); found != _updateTargets.end()) found->second->paused = true;
}

void Scheduler::resumeTarget(void* target) {
    if (const auto found = _timerTargets.find(target); found != _timerTargets.end()) found->second->paused = false;
    if (const auto found = _updateTargets.find(target); found != _updateTargets.end()) found->second->paused = false;
}

bool Scheduler::isTargetPaused(void* target) const {
    if (const auto found = _timerTargets.find(target); found != _timerTargets.end()) return found->second->paused;
    const auto found = _updateTargets.find(target);
    return found != _updateTargets.end() && found->second->paused;
}

Scheduler::Targets Scheduler::pauseAllTargetsWithMinPriority(int minPriority) {
    Targets paused;
    for (auto& entry : _timers) {
        entry.paused = true;
        paused.insert(entry.target);
    }
    for (auto& [target, entry] : _updateTargets) {
        if (entry->priority < minPriority) continue;
        entry->paused = true;
        paused.insert(target);
    }
    return paused;
}

void Scheduler::resumeTargets(const Targets& targets) {
    for (void* target : targets) resumeTarget(target);
}

// Work from other threads

void Scheduler::performFunctionInMainThread(std::function<void()> function) {
    std::lock_guard lock(_performMutex);
    _functionsToPerform.push_back(std::move(function));
    _hasFunctionsToPerform = true;
}

void Scheduler::performHandedOverFunctions() {
    if (!_hasFunctionsToPerform) return;  // Nearly always: no lock.
    std::vector<std::function<void()>> functions;
    {
        std::lock_guard lock(_performMutex);
        functions.swap(_functionsToPerform);
        _hasFunctionsToPerform = false;
    }
    // What these hand over waits for the next update.
    for (auto& function : functions) function();
}

}  // namespace engine
