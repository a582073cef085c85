#include "scene/SceneStack.h"

#include <utility>

#include "Stage.h"
#include "support/GLTest.h"

using namespace engine;

namespace {

struct Stack : SceneStack {
    ~Stack() { leaveAllScenes(); }
    void startAnimation() override { Stage::events += "starts, "; }
    void end() override { Stage::events += "ends, "; }

    std::string frame() {
        setNextScene();
        return std::exchange(Stage::events, {});
    }
};

class SceneStackTest : public GLTest {
protected:
    void SetUp() override {
        Stage::events.clear();
        stack.runWithScene(Stage::create("a"));
        EXPECT_EQ(stack.frame(), "starts, a enters, ");
    }

    Stack stack;
};

}  // namespace

TEST_F(SceneStackTest, ScenesTakeTurns) {
    stack.pushScene(Stage::create("b"));
    EXPECT_EQ(stack.frame(), "a exits, b enters, ");
    stack.replaceScene(Stage::create("c"));
    EXPECT_EQ(stack.frame(), "b exits, b cleaned, c enters, ");
    stack.popScene();
    EXPECT_EQ(stack.frame(), "c exits, c cleaned, a enters, ");

    for (const char* name : {"d", "e", "f"}) stack.pushScene(Stage::create(name));
    EXPECT_EQ(stack.frame(), "a exits, f enters, ");
    stack.popToSceneStackLevel(4);
    stack.popToRootScene();
    EXPECT_EQ(stack.frame(), "e cleaned, d cleaned, f exits, f cleaned, a enters, ");
    stack.runWithScene(stack.getRunningScene());
    EXPECT_EQ(stack.frame(), "starts, ") << "it isn't there twice";
    stack.popScene();
    EXPECT_EQ(stack.frame(), "ends, ");
}

TEST_F(SceneStackTest, OnlyAFramesLastWordCounts) {
    const auto make = [](const char* name) { return Stage::create(name); };
    stack.replaceScene(stack.getRunningScene());
    EXPECT_EQ(stack.frame(), "") << "it runs already";
    stack.pushScene(make("b"));
    stack.popScene();
    EXPECT_EQ(stack.frame(), "b cleaned, ") << "back to what is shown";

    // Whatever came in between, the scene that waits beneath keeps its timers and actions.
    stack.pushScene(make("b"));
    stack.replaceScene(make("c"));
    EXPECT_EQ(stack.frame(), "b cleaned, a exits, c enters, ");
    stack.popScene();
    EXPECT_EQ(stack.frame(), "c exits, c cleaned, a enters, ");
    // And one that was popped loses them.
    stack.popScene();
    stack.pushScene(make("d"));
    EXPECT_EQ(stack.frame(), "ends, a exits, a cleaned, d enters, ");
}

TEST_F(SceneStackTest, TransitionsMoveTheirScenesThemselves) {
    Scene* next = Stage::create("b");
    stack.replaceScene(Stage::create("transition", next));
    EXPECT_EQ(stack.frame(), "transition enters, ");
    EXPECT_TRUE(stack.isSendCleanupToScene());
    stack.replaceScene(next);
    EXPECT_EQ(stack.frame(), "transition exits, transition cleaned, ");
    EXPECT_EQ(stack.getRunningScene(), next);
    stack.pushScene(Stage::create("transition", Stage::create("c")));
    stack.frame();
    EXPECT_FALSE(stack.isSendCleanupToScene());
}
