#include "base/Ref.h"

#include <gtest/gtest.h>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/RefPtr.h"

using namespace engine;

namespace {

struct Tracked : Ref {
    explicit Tracked(bool& gone) : gone(gone) {}
    ~Tracked() override { gone = true; }
    bool& gone;
    RefPtr<Tracked> child;
};

}  // namespace

TEST(Ref, LivesUntilTheFrameEnds) {
    bool gone = false;
    Ref* object = (new Tracked(gone))->autorelease();
    PoolManager::getInstance()->getCurrentPool()->clear();
    EXPECT_TRUE(object->isPendingDelete());
    EXPECT_FALSE(gone);
    DeleteQueue::getInstance().flush();
    EXPECT_TRUE(gone);
}

TEST(Ref, ChildDiesInsideItsParentsDestructor) {
    bool parentGone = false, childGone = false;
    auto* parent = new Tracked(parentGone);
    parent->child = RefPtr<Tracked>::adopt(new Tracked(childGone));
    parent->release();
    DeleteQueue::getInstance().flush();
    EXPECT_TRUE(parentGone && childGone);
}
