#include <benchmark/benchmark.h>

#include "base/DeleteQueue.h"
#include "base/Scheduler.h"

using namespace engine;

namespace {

struct Target : Ref {
    void update(float dt) { time += dt; }
    void tick(float dt) { time += dt; }
    float time = 0;
};

/// A frame of a busy scene: every target has an update function and a timer, which triggers every tenth frame.
void updateTenThousand(benchmark::State& state) {
    const bool updates = state.range(0), timers = state.range(1);
    auto* scheduler = new Scheduler;
    std::vector<Target> targets(10000);
    for (Target& target : targets) {
        if (updates) scheduler->scheduleUpdate(&target, 0, false);
        if (timers) {
            scheduler->scheduleSelector(static_cast<Scheduler::Selector>(&Target::tick), &target, 1 / 6.0f, false);
        }
    }
    for (auto _ : state) scheduler->update(1 / 60.0f);
    scheduler->release();
    DeleteQueue::getInstance().flush();
}
BENCHMARK(updateTenThousand)
    ->ArgNames({"updates", "timers"})
    ->Args({1, 0})
    ->Args({0, 1})
    ->Args({1, 1})
    ->Unit(benchmark::kMicrosecond);

/// A scene leaves: what it costs to take everything out again.
void unscheduleTenThousand(benchmark::State& state) {
    auto* scheduler = new Scheduler;
    std::vector<Target> targets(10000);
    for (auto _ : state) {
        for (Target& target : targets) {
            scheduler->scheduleUpdate(&target, 0, false);
            scheduler->scheduleSelector(static_cast<Scheduler::Selector>(&Target::tick), &target, 1, false);
        }
        for (Target& target : targets) scheduler->unscheduleAllForTarget(&target, true);
        DeleteQueue::getInstance().flush();
    }
    scheduler->release();
    DeleteQueue::getInstance().flush();
}
BENCHMARK(unscheduleTenThousand)->Unit(benchmark::kMicrosecond);

}  // namespace
