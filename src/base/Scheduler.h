#pragma once

#include <atomic>
#include <climits>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "base/RefPtr.h"
#include "base/TimerTargetSelector.h"

namespace engine {

/// Once a frame: the update functions by priority, then the timers, then the work that other threads hand over.
/// Main thread only, except performFunctionInMainThread. Targets are not retained; they unschedule themselves.
class Scheduler : public Ref {
public:
    using Callback = std::function<void(float)>;
    using Selector = TimerTargetSelector::Selector;
    using Targets = std::unordered_set<void*>;

    Scheduler();
    ~Scheduler() override;

    /// The Director's scheduler, made on first use.
    static Scheduler* getMain();
    /// For the Director, while no worker is busy. What was handed over to the old one runs now.
    static void setMain(Scheduler* scheduler);

    void update(float dt);
    float getTimeScale() const { return _timeScale; }
    void setTimeScale(float scale) { _timeScale = scale; }

    /// Calls target->update(dt) every frame; lower priorities come first.
    template <typename Target>
    void scheduleUpdate(Target* target, int priority, bool paused) {
        schedulePerFrame([target](float dt) { target->update(dt); }, target, priority, paused);
    }
    /// A target has one update function; scheduling it again changes its priority, except while an update runs.
    void schedulePerFrame(Callback callback, void* target, int priority, bool paused);
    /// `finalRemoval`: the target leaves for good.
    void unscheduleUpdate(void* target, bool finalRemoval = false);

    // Interval and delay in seconds. `paused` counts when the target has no timer yet. A timer that is there already,
    // by key or selector, only gets the new interval.
    void schedule(Callback callback, void* target, float interval, uint32_t repeat, float delay, bool paused,
                  const std::string& key);
    void schedule(Callback callback, void* target, float interval, bool paused, const std::string& key) {
        schedule(std::move(callback), target, interval, Timer::repeatForever, 0, paused, key);
    }
    void scheduleSelector(Selector selector, Ref* target, float interval, uint32_t repeat, float delay, bool paused);
    void scheduleSelector(Selector selector, Ref* target, float interval, bool paused) {
        scheduleSelector(selector, target, interval, Timer::repeatForever, 0, paused);
    }
    void unscheduleKey(const std::string& key, void* target);
    void unscheduleSelector(Selector selector, Ref* target);
    bool isScheduledByKey(const std::string& key, void* target) const;
    bool isScheduled(Selector selector, Ref* target) const;

    /// For other kinds of timers: one that is set up, and belongs to the scheduler from now on.
    void addTimer(RefPtr<Timer> timer, void* target, bool paused);
    void removeTimer(Timer* timer);
    /// The target's first timer of type T for which `matches(T&)` is true, or null.
    template <typename T, typename Predicate>
    T* findTimer(void* target, Predicate matches) const {
        const auto found = _timerTargets.find(target);
        if (found == _timerTargets.end()) return nullptr;
        for (Timer* timer : found->second->timers) {
            auto* candidate = dynamic_cast<T*>(timer);
            if (candidate && matches(*candidate)) return candidate;
        }
        return nullptr;
    }

    void unscheduleAllForTarget(void* target, bool finalRemoval = false);
    void unscheduleAll() { unscheduleAllWithMinPriority(INT_MIN); }
    /// All timers, and the update functions of at least this priority.
    void unscheduleAllWithMinPriority(int minPriority);

    void pauseTarget(void* target);
    void resumeTarget(void* target);
    bool isTargetPaused(void* target) const;
    /// These return the targets they paused, for resumeTargets.
    Targets pauseAllTargets() { return pauseAllTargetsWithMinPriority(INT_MIN); }
    Targets pauseAllTargetsWithMinPriority(int minPriority);
    void resumeTargets(const Targets& targets);

    /// Any thread: the function runs on the main thread at the end of the next update.
    void performFunctionInMainThread(std::function<void()> function);
    /// Runs what was handed over until now, without waiting for the next update.
    void performHandedOverFunctions();

private:
    struct UpdateEntry {
        Callback callback;
        void* target;
        int priority;
        bool paused;
        bool markedForDeletion = false;
    };
    using UpdateList = std::list<UpdateEntry>;

    struct TimerTargetEntry {
        explicit TimerTargetEntry(void* target) : target(target) {}

        void* const target;
        std::vector<RefPtr<Timer>> timers;
        bool paused = false;
        bool running = false;
        ptrdiff_t runningIndex = 0;
        // What is removed while the target's timers run: one of them may be in the middle of its update.
        std::vector<RefPtr<Timer>> removedWhileRunning;
    };
    using TimerTargetList = std::list<TimerTargetEntry>;

    UpdateList& updateList(int priority) { return _updates[priority < 0 ? 0 : priority == 0 ? 1 : 2]; }
    void runUpdateFunctions(float dt);
    void eraseUpdate(UpdateList::iterator entry);
    void eraseMarkedUpdates();

    void runTimers(float dt, float scaled);
    static void runTimersOf(TimerTargetEntry& entry, float dt, float scaled);
    void eraseTimers(TimerTargetList::iterator entry, ptrdiff_t first, ptrdiff_t count);
    void eraseTimerTarget(TimerTargetList::iterator entry);

    float _timeScale = 1.0f;
    // Priority below, at and above zero, each in ascending order.
    UpdateList _updates[3];
    std::unordered_map<void*, UpdateList::iterator> _updateTargets;
    int _runningUpdates = 0;
    bool _hasMarkedUpdates = false;

    TimerTargetList _timers;  // In the order in which the targets came.
    std::unordered_map<void*, TimerTargetList::iterator> _timerTargets;

    std::mutex _performMutex;
    std::vector<std::function<void()>> _functionsToPerform;
    std::atomic<bool> _hasFunctionsToPerform{false};
};

}  // namespace engine
