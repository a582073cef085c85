#include "base/AsyncTaskPool.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>

#include "base/Scheduler.h"
#include "base/mainThread.h"

using namespace engine;
using Type = AsyncTaskPool::TaskType;

namespace {

struct AsyncTaskPoolTest : testing::Test {
    AsyncTaskPoolTest() { isMainThread(); }
    ~AsyncTaskPoolTest() override { AsyncTaskPool::destroyInstance(); }

    AsyncTaskPool* pool = AsyncTaskPool::getInstance();
};

}  // namespace

TEST_F(AsyncTaskPoolTest, TasksOfATypeRunInOrderAndEndOnTheMainThread) {
    std::string ran, ended;
    std::promise<void> network;
    for (char name : {'a', 'b', 'c'}) {
        pool->enqueue(
            Type::IO,
            [&, name] {
                // Other types don't wait for this one.
                if (name == 'a') network.get_future().wait();
                if (!isMainThread() && pool->tasks(Type::IO).isWorkerThread()) ran += name;
            },
            [&, name] {
                if (isMainThread()) ended += name;
            });
    }
    pool->enqueue(Type::NETWORK, [&] { network.set_value(); });
    pool->tasks(Type::IO).waitUntilIdle();
    EXPECT_EQ(ran, "abc");
    EXPECT_EQ(ended, "");
    Scheduler::getMain()->update(0);
    EXPECT_EQ(ended, "abc");
}

TEST_F(AsyncTaskPoolTest, DestroyingEndsTheRunningTaskAndDropsTheRest) {
    std::atomic<int> ended = 0;
    std::promise<void> started;
    pool->enqueue(Type::IO, [&] {
        started.set_value();
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        ++ended;
    });
    pool->enqueue(Type::IO, [&] { ended += 10; });
    started.get_future().wait();
    AsyncTaskPool::destroyInstance();
    EXPECT_EQ(ended, 1);

    AsyncTaskPool::getInstance()->enqueue(Type::IO, [&] { ended += 100; });
    AsyncTaskPool::getInstance()->tasks(Type::IO).waitUntilIdle();
    EXPECT_EQ(ended, 101);
}
