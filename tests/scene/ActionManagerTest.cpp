#include "scene/ActionManager.h"

#include <gtest/gtest.h>

#include <functional>

#include "scene/Action.h"
#include "scene/Node.h"

using namespace engine;

namespace {

/// Counts its steps, is done after a number of them, and may do something in each.
struct Counted : Action {
    explicit Counted(int wanted, std::function<void()> during = {}) : wanted(wanted), during(std::move(during)) {
        autorelease();
    }
    bool isDone() const override { return steps >= wanted; }
    void step(float) override {
        ++steps;
        if (during) during();
    }
    void stop() override {
        stopped = true;
        Action::stop();
    }
    int steps = 0;
    int wanted;
    bool stopped = false;
    std::function<void()> during;
};

struct ActionManagerTest : testing::Test {
    ActionManager manager;
    Node* node = Node::create();
    Node* other = Node::create();
};

}  // namespace

TEST_F(ActionManagerTest, StepsUntilDoneThenStopsAndLetsGo) {
    auto* first = new Counted(1);
    auto* second = new Counted(2);
    manager.addAction(first, node, false);
    manager.addAction(second, node, true);  // The node's own state counts.
    manager.update(0.1f);
    EXPECT_TRUE(first->stopped);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 1);
    manager.update(0.1f);
    EXPECT_TRUE(second->stopped);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 0);
    EXPECT_EQ(node->getReferenceCount(), 1u);
}

TEST_F(ActionManagerTest, ActionsMayRemoveThemselvesAndOthers) {
    Counted* remover = nullptr;
    auto* before = new Counted(9);
    remover = new Counted(9, [&] {
        manager.removeAction(before);
        manager.removeAction(remover);
    });
    auto* after = new Counted(9);
    for (Action* action : {static_cast<Action*>(before), static_cast<Action*>(remover), static_cast<Action*>(after)}) {
        manager.addAction(action, node, false);
    }
    manager.update(0.1f);
    EXPECT_EQ(after->steps, 1);
    EXPECT_FALSE(remover->stopped);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 1);
}

TEST_F(ActionManagerTest, ActionsMayEmptyAndRefillAnyNode) {
    auto* added = new Counted(9);
    manager.addAction(new Counted(9,
                                  [&] {
                                      manager.removeAllActionsFromTarget(node, false);
                                      manager.removeAllActionsFromTarget(other, false);
                                      manager.addAction(added, node, false);
                                  }),
                      node, false);
    auto* skipped = new Counted(9);
    manager.addAction(skipped, node, false);
    manager.addAction(new Counted(9), other, false);
    manager.update(0.1f);
    EXPECT_EQ(skipped->steps, 0);
    EXPECT_EQ(added->steps, 1);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 1);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(other), 0);
}

TEST_F(ActionManagerTest, RefusesAnActionThatRunsAlready) {
    auto* action = new Counted(9);
    manager.addAction(action, node, false);
    manager.addAction(action, other, false);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(other), 0);
    manager.update(0.1f);
    EXPECT_EQ(action->steps, 1);
}

TEST_F(ActionManagerTest, RemovesByTagAndFlags) {
    for (int i = 0; i < 4; ++i) {
        auto* action = new Counted(9);
        action->setTag(i / 2);
        action->setFlags(1u << i);
        manager.addAction(action, node, false);
    }
    manager.removeActionsByFlags(0, node);
    manager.removeActionByTag(0, node);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 3);
    manager.removeActionsByFlags(2 | 4, node);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 1);
    manager.removeAllActionsByTag(1, node);
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 0);
}
