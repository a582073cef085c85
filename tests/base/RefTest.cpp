#include "base/Ref.h"

#include <gtest/gtest.h>

#include <thread>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/RefPtr.h"

using namespace engine;

namespace {

struct Tracked : Ref {
    explicit Tracked(int& deleted) : deleted(deleted) {}
    ~Tracked() override { ++deleted; }
    int& deleted;
    RefPtr<Tracked> child;
};

struct RefTest : testing::Test {
    RefTest() { queue.flush(); }
    ~RefTest() override { queue.flush(); }

    DeleteQueue& queue = DeleteQueue::getInstance();
    int deleted = 0;
};

/// Stands for the script host: a wrapper that knows whether its object is there.
struct Wrapper {
    bool linked = true;
};

}  // namespace

TEST_F(RefTest, LivesUntilTheFrameEnds) {
    Ref* object = (new Tracked(deleted))->autorelease();
    PoolManager::getInstance()->getCurrentPool()->clear();
    EXPECT_TRUE(object->isPendingDelete());
    EXPECT_EQ(deleted, 0);
    queue.flush();
    EXPECT_EQ(deleted, 1);
}

TEST_F(RefTest, ChildDiesInsideItsParentsDestructor) {
    auto* parent = new Tracked(deleted);
    parent->child = RefPtr<Tracked>::adopt(new Tracked(deleted));
    parent->release();
    queue.flush();
    EXPECT_EQ(deleted, 2);
}

TEST_F(RefTest, ReleasedTooOftenIsDeletedOnce) {
    auto* object = new Tracked(deleted);
    object->release();
    for (const bool immediately : {false, true}) {
        testing::internal::CaptureStdout();
        object->retain();
        queue.setFlushing(immediately);
        object->release();
        queue.setFlushing(false);
        EXPECT_NE(testing::internal::GetCapturedStdout().find("after its last reference had gone"), std::string::npos);
    }
    EXPECT_EQ(deleted, 0);
    queue.flush();
    EXPECT_EQ(deleted, 1);
}

TEST_F(RefTest, ImmediateSection) {
    {
        DeleteQueue::ImmediateSection section;
        (new Tracked(deleted))->release();
        EXPECT_EQ(deleted, 1);
    }
    (new Tracked(deleted))->release();
    EXPECT_EQ(deleted, 1);
}

TEST_F(RefTest, WorkersLeaveDeletingToTheMainThread) {
    std::thread([this] { (new Tracked(deleted))->release(); }).join();
    EXPECT_EQ(deleted, 0);
    queue.flush();
    EXPECT_EQ(deleted, 1);
}

TEST_F(RefTest, ScriptsSeeAReleasedObjectAsGoneAtOnce) {
    const RefScriptHooks before = refScriptHooks;
    refScriptHooks.isAlive = [](PyObject*) { return true; };
    refScriptHooks.unlink = [](PyObject* wrapper) { reinterpret_cast<Wrapper*>(wrapper)->linked = false; };
    Wrapper wrapper;
    auto* object = new Tracked(deleted);
    object->setWrapperLink(reinterpret_cast<PyObject*>(&wrapper));
    object->release();
    EXPECT_FALSE(wrapper.linked);
    EXPECT_EQ(object->getPythonObject(), nullptr);
    refScriptHooks = before;
}
