#include "scene/Director.h"

#include <unistd.h>

#include <set>

#include "Stage.h"
#include "actions/CallFunc.h"
#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "platform/ApplicationProtocol.h"
#include "platform/GLView.h"
#include "scene/ActionManager.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerKeyboard.h"
#include "support/GLTest.h"

using namespace engine;

namespace {

using Times = std::vector<float>;

struct View : GLView {
    void end() override { Stage::events += "view ends, "; }
    bool isOpenGLReady() const override { return true; }
    void swapBuffers() override { Stage::events += "swap, "; }
    void pollEvents() override { Stage::events += "poll, "; }
    void setCursorVisible(bool visible) override { hasCursor = visible; }
    bool hasCursor = true;
};

struct Application : ApplicationProtocol {
    bool applicationDidFinishLaunching() override { return true; }
    void applicationDidEnterBackground() override {}
    void applicationWillEnterForeground() override {}
    void applicationDidReceiveMemoryWarning() override {}
    void applicationWillTerminate() override {}
    void applicationUpdate(float) override { Stage::events += "loop, "; }
    void applicationRestart() override {}
    bool applicationBackgroundFetch() override { return false; }
    void setAnimationInterval(float seconds) override { interval = seconds; }
    void requestRestart() override {}
    float interval = 0;
};

class DirectorTest : public GLTest {
protected:
    void SetUp() override {
        director->setWinSize({960, 640});
        Stage::events.clear();
    }
    void TearDown() override {
        director->reset();
        director->initValues();
        director->setNotRender(false);
    }

    std::string frame() {
        Stage::events.clear();
        director->mainLoop();
        return Stage::events;
    }

    Application application;
    Director* director = Director::getInstance();
};

}  // namespace

TEST_F(DirectorTest, FrameHasItsOrder) {
    auto* view = new View;
    director->setOpenGLView(view);
    director->setWinSize({960, 640});
    Scheduler* scheduler = director->getScheduler();
    const auto schedule = [&](bool paused) {
        scheduler->schedulePerFrame([](float) { Stage::events += "update, "; }, this, 0, paused);
    };
    schedule(false);
    EXPECT_EQ(frame(), "poll, ") << "no frames before the animation starts";
    director->runWithScene(Stage::create("a"));
    EXPECT_EQ(frame(), "poll, loop, update, a enters, swap, ");
    director->setNotSwapBuffer(true);
    EXPECT_EQ(frame(), "poll, loop, update, ");
    director->setNotSwapBuffer(false);
    director->setNotRender(true);
    director->replaceScene(Stage::create("b"));
    EXPECT_EQ(frame(), "poll, loop, update, a exits, a cleaned, b enters, ");
    director->setNotRender(false);
    director->pause();
    EXPECT_EQ(frame(), "poll, loop, swap, ");
    EXPECT_EQ(application.interval, 0.25f);
    director->resume();
    EXPECT_EQ(application.interval, 1 / 60.0f);

    director->restart();
    director->end();
    EXPECT_EQ(frame(), "b exits, b cleaned, view ends, ");
    view->release();
    EXPECT_EQ(frame(), "") << "the restart";
    EXPECT_EQ(frame(), "loop, ");
}

TEST_F(DirectorTest, TimePasses) {
    director->startAnimation();
    Times times;
    director->getScheduler()->schedulePerFrame([&](float dt) { times.push_back(dt); }, this, 0, false);
    frame();
    usleep(20000);
    director->setExtraDeltaTime(5);
    director->pause();
    director->setNextDeltaTimeZero(false);
    frame();
    director->resume();
    frame();
    usleep(20000);
    frame();
    ASSERT_EQ(times.size(), 3u);
    EXPECT_EQ(times[0], 0);
    EXPECT_EQ(times[1], 5);
    EXPECT_GE(times[2], 0.019f);  // A busy machine may take longer.
}

TEST_F(DirectorTest, ResetLeavesNothingBehind) {
    for (int i = 0; i < 10; ++i) {
        director->runWithScene(Stage::create("a"));
        frame();
        director->pushScene(Stage::create("b"));
        frame();
        director->setNotificationNode(Stage::create("notification"));
        director->pushScene(Stage::create("next"));
        director->getScheduler()->schedule([](float) { FAIL(); }, this, 0, false, "timer");
        // What a worker has begun is delivered while the caches are still there.
        int delivered = 0;
        const RefPtr<Stage> waiting = Stage::create("waiting");
        AsyncTaskPool::getInstance()->enqueue(
            AsyncTaskPool::TaskType::IO, [] { usleep(1000); }, [&, waiting] { ++delivered; });
        director->reset();
        EXPECT_EQ(delivered, 1);
        EXPECT_EQ(Stage::alive, 1);
        director->initValues();
    }
    director->reset();
    EXPECT_EQ(Stage::alive, 0);
}

TEST_F(DirectorTest, RunsOnASchedulerAndActionManagerThatItIsGiven) {
    int old = 0, ran = 0;
    director->getScheduler()->schedulePerFrame([&](float) { ++old; }, this, 0, false);
    director->setScheduler(RefPtr<Scheduler>::adopt(new Scheduler));
    director->setActionManager(RefPtr<ActionManager>::adopt(new ActionManager));
    Stage* scene = Stage::create("a");
    scene->runAction(CallFunc::create([&] { ++ran; }));
    Scheduler::getMain()->performFunctionInMainThread([&] { ++ran; });
    director->runWithScene(scene);
    frame();
    frame();
    EXPECT_EQ(ran, 2);
    EXPECT_EQ(old, 0);
}

TEST_F(DirectorTest, TheApplicationsEventsComeAsKeys) {
    const RefPtr<EventDispatcher> before = director->getEventDispatcher();
    const auto dispatcher = RefPtr<EventDispatcher>::adopt(new EventDispatcher);
    dispatcher->setEnabled(true);
    std::vector<int> keys;
    auto* listener = EventListenerKeyboard::create();
    listener->onKeyPressed = [&](KeyCode key, Event*) { keys.push_back(static_cast<int>(key)); };
    dispatcher->addEventListenerWithFixedPriority(listener, 1);
    director->setEventDispatcher(dispatcher);
    for (int kind = -1; kind <= 7; ++kind) ScriptHooks::dispatchApplicationEvent(kind);
    director->setEventDispatcher(before);
    EXPECT_EQ(keys, (std::vector{202, 201, 203, 204, 205, 206, 208}));
}

TEST_F(DirectorTest, CachesArePurgedWhenTheFrameEnds) {
    static int purges = 0;
    Director::addCachePurge(Director::PURGE_TEXTURES, [] { ++purges; });
    director->startAnimation();
    director->requestCachePurge(Director::PURGE_TEXTURES);
    EXPECT_EQ(purges, 0);
    frame();
    frame();
    EXPECT_EQ(purges, 1);
    director->receiveMemoryWarning();
    frame();
    director->setRemoveUnusedTexturesOnMemoryWarning(false);
    director->receiveMemoryWarning();
    frame();
    EXPECT_EQ(purges, 2);
}

TEST(FrameStatistics, TextFollowsTheFrames) {
    FrameStatistics statistics;
    statistics.addCost(0.01f);
    std::set<std::string> texts;
    for (int i = 0; i < 70; ++i) {
        statistics.addFrame(1 / 60.0f);
        texts.insert(statistics.getFrameText());
    }
    EXPECT_EQ(statistics.getFrameText(), "60.0 / 0.004");
    EXPECT_LE(texts.size(), 11u);
}

TEST_F(DirectorTest, ANewGameHasItsCursorBack) {
    const auto view = RefPtr<View>::adopt(new View);
    director->setOpenGLView(view);
    view->setCursorVisible(false);
    director->startOver();
    EXPECT_TRUE(view->hasCursor);
    director->setOpenGLView(nullptr);
}
