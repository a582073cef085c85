#include "base/Scheduler.h"

#include <gtest/gtest.h>

#include <thread>

#include "base/DeleteQueue.h"

using namespace engine;

namespace {

using Times = std::vector<float>;

struct SchedulerTest : testing::Test {
    ~SchedulerTest() override {
        scheduler = nullptr;
        DeleteQueue::getInstance().flush();
    }

    Timer* onlyTimer() {
        return scheduler->findTimer<Timer>(&target, [](Timer&) { return true; });
    }
    /// A timer's first update only starts it.
    void start() { scheduler->update(100); }

    RefPtr<Scheduler> scheduler = RefPtr<Scheduler>::adopt(new Scheduler);
    int target = 0, other = 0;
    Times times;
    Scheduler::Callback record = [this](float time) { times.push_back(time); };
};

}  // namespace

TEST_F(SchedulerTest, TimersCatchUp) {
    const uint32_t forever = Timer::repeatForever;
    const struct {
        float interval, delay;
        uint32_t repeat;
        bool compensate;
        Times updates, triggers;
    } cases[] = {
        {1, 0, forever, true, {3.5f, 0.5f}, {1, 1, 1, 1}},
        {1, 0, forever, false, {3.5f, 0.25f}, {3.5f, 0.25f}},
        {0.005f, 0, forever, true, {0.25f, 0.5f}, {0.25f, 0.5f}},
        {1, 2, forever, true, {3.5f, 0.5f}, {2, 1, 1}},
        {1, 2, forever, false, {1, 2.5f}, {2, 1.5f}},
        {1, 0, 0, true, {3.5f, 1}, {1}},
        {1, 0, 2, true, {1, 9}, {1, 1, 1}},
        {1, 2, 0, true, {9}, {2}},
        {1, 0, forever, true, {3e9f}, Times(10'000, 1)},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        times.clear();
        scheduler->schedule(record, &target, test.interval, test.repeat, test.delay, false, "key");
        onlyTimer()->setCompensateLostTrigger(test.compensate);
        start();
        for (float dt : test.updates) scheduler->update(dt);
        EXPECT_EQ(times, test.triggers);
        EXPECT_EQ(scheduler->isScheduledByKey("key", &target), test.repeat == forever);
        scheduler->unscheduleAll();
    }
}

TEST_F(SchedulerTest, TimeScales) {
    scheduler->setTimeScale(2);
    scheduler->schedule(record, &target, 0, false, "scaled");
    scheduler->schedule(record, &other, 0, false, "not scaled");
    scheduler->findTimer<Timer>(&other, [](Timer&) { return true; })->setNoTimeScale(true);
    onlyTimer()->setTimeScale(3);
    start();
    scheduler->schedulePerFrame(record, this, 0, false);
    scheduler->update(0.5f);
    EXPECT_EQ(times, Times({1, 3, 0.5f}));
}

TEST_F(SchedulerTest, SameKeyOnlyChangesTheInterval) {
    scheduler->schedule(record, &target, 1, false, "key");
    scheduler->schedule([](float) { FAIL(); }, &target, 2, false, "key");
    start();
    scheduler->update(2);
    EXPECT_EQ(times, Times({2}));
}

// A function that takes its own timer out, and puts another in its place, keeps the new one and isn't called again.
TEST_F(SchedulerTest, TimerMayReplaceItself) {
    for (const float delay : {0.0f, 1.0f}) {
        for (const bool compensate : {true, false}) {
            times.clear();
            const auto replace = [&](float time) {
                times.push_back(time);
                scheduler->unscheduleAllForTarget(&target);
                scheduler->schedule(record, &target, 5, false, "key");
            };
            scheduler->schedule(replace, &target, 1, 0, delay, false, "key");
            onlyTimer()->setCompensateLostTrigger(compensate);
            start();
            scheduler->update(3);
            EXPECT_EQ(times.size(), 1u);
            EXPECT_TRUE(scheduler->isScheduledByKey("key", &target));
            scheduler->unscheduleAll();
        }
    }
}

TEST_F(SchedulerTest, TimersMayRemoveEachOther) {
    // Each of the three removes the one before, itself and the one after.
    const std::string keys[] = {"a", "b", "c", "d", "e"};
    std::string called;
    for (int i = 0; i < 5; ++i) {
        scheduler->schedule(
            [&, i](float) {
                called += keys[i];
                if (i != 2) return;
                for (int near : {2, 1, 3}) scheduler->unscheduleKey(keys[near], &target);
                scheduler->unscheduleAllForTarget(&other);
            },
            &target, 1, false, keys[i]);
    }
    scheduler->schedule([](float) { FAIL() << "called for a dead target"; }, &other, 1, false, "key");
    start();
    scheduler->update(1);
    scheduler->update(1);
    EXPECT_EQ(called, "abceae");
}

TEST_F(SchedulerTest, UpdateFunctionsRunByPriority) {
    std::string called;
    std::vector<std::unique_ptr<char>> targets;
    const auto add = [&](char name, int priority) {
        targets.push_back(std::make_unique<char>(name));
        scheduler->schedulePerFrame([&called, name](float) { called += name; }, targets.back().get(), priority, false);
    };
    add('f', 7), add('c', 0), add('b', -1), add('d', 0), add('e', 3), add('a', INT_MIN), add('g', 7);
    scheduler->update(0);
    EXPECT_EQ(called, "abcdefg");

    called.clear();
    const auto paused = scheduler->pauseAllTargetsWithMinPriority(3);
    scheduler->update(0);
    EXPECT_EQ(called, "abcd");
    scheduler->resumeTargets(paused);
    scheduler->unscheduleAllWithMinPriority(0);
    called.clear();
    scheduler->update(0);
    EXPECT_EQ(called, "ab");
}

TEST_F(SchedulerTest, UpdateFunctionsChangeDuringAnUpdate) {
    std::string called;
    const auto first = [&](float) {
        called += '1';
        scheduler->unscheduleUpdate(&other);
        // Too late for another place in the order.
        scheduler->schedulePerFrame([](float) { FAIL(); }, &times, -1, false);
    };
    scheduler->schedulePerFrame(first, &target, 0, false);
    scheduler->schedulePerFrame([](float) { FAIL(); }, &other, 0, false);
    scheduler->schedulePerFrame([&](float) { called += '2'; }, &times, 0, false);
    scheduler->update(0);
    scheduler->update(0);
    EXPECT_EQ(called, "1212");
}

// A script may ask for a whole frame from inside a timer or an update function.
TEST_F(SchedulerTest, UpdateFromInsideAnUpdate) {
    int depth = 0;
    const auto nested = [&](float) {
        if (depth++) return;
        scheduler->unscheduleAllForTarget(&other);
        scheduler->unscheduleAllForTarget(&target);
        scheduler->update(1);
        times.push_back(1);
    };
    for (auto* owner : {&target, &other}) {
        scheduler->schedule(nested, owner, 1, false, "key");
        scheduler->schedulePerFrame([](float) {}, owner, 0, false);
    }
    start();
    scheduler->update(1);
    scheduler->update(1);
    EXPECT_EQ(times, Times({1}));
    EXPECT_EQ(depth, 1);

    depth = 0;
    for (auto* owner : {&target, &other}) scheduler->schedulePerFrame(nested, owner, 0, false);
    scheduler->update(1);
    EXPECT_EQ(depth, 1);
}

TEST_F(SchedulerTest, WorkFromOtherThreadsRunsInOrder) {
    std::vector<int> order;
    std::thread([&] {
        for (int i = 0; i < 3; ++i) {
            scheduler->performFunctionInMainThread([&, i] {
                order.push_back(i);
                scheduler->performFunctionInMainThread([&, i] { order.push_back(10 + i); });
            });
        }
    }).join();
    scheduler->update(0);
    EXPECT_EQ(order, std::vector<int>({0, 1, 2}));
    scheduler->update(0);
    EXPECT_EQ(order, std::vector<int>({0, 1, 2, 10, 11, 12}));
}
