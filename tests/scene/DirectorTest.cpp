#include "scene/Director.h"

#include <unistd.h>

#include <set>

#include "actions/CallFunc.h"
#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "platform/ApplicationProtocol.h"
#include "platform/GLView.h"
#include "scene/ActionManager.h"
#include "scene/Scene.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerKeyboard.h"
#include "support/GLTest.h"

using namespace engine;

namespace {

using Times = std::vector<float>;

std::string events;

/// Writes down what happens to it, with its name.
struct Stage : Scene {
    explicit Stage(const std::string& name, Scene* leadsTo = nullptr) : leadsTo(leadsTo) {
        setName(name);
        ++alive;
    }
    ~Stage() override { --alive; }
    void onEnter() override {
        Scene::onEnter();
        note("enters");
    }
    void onExit() override {
        Scene::onExit();
        note("exits");
    }
    void cleanup() override {
        Scene::cleanup();
        note("cleaned");
    }
    bool isTransition() const override { return leadsTo; }
    Scene* finishAtOnce() override { return leadsTo; }
    void note(const char* what) { events += getName() + " " + what + ", "; }
    const RefPtr<Scene> leadsTo;
    static inline int alive = 0;
};

struct View : GLView {
    void end() override { events += "view ends, "; }
    bool isOpenGLReady() const override { return true; }
    void swapBuffers() override { events += "swap, "; }
    void pollEvents() override { events += "poll, "; }
};

struct Application : ApplicationProtocol {
    bool applicationDidFinishLaunching() override { return true; }
    void applicationDidEnterBackground() override {}
    void applicationWillEnterForeground() override {}
    void applicationDidReceiveMemoryWarning() override {}
    void applicationWillTerminate() override {}
    void applicationUpdate(float) override { events += "loop, "; }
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
        events.clear();
    }
    void TearDown() override {
        director->reset();
        director->initValues();
        director->setNotRender(false);
    }

    std::string frame() {
        events.clear();
        director->mainLoop();
        return events;
    }
    static Stage* stage(const std::string& name, Scene* leadsTo = nullptr) {
        auto* scene = new Stage(name, leadsTo);
        scene->autorelease();
        return scene;
    }

    Application application;
    Director* director = Director::getInstance();
};

}  // namespace

TEST_F(DirectorTest, ScenesTakeTurns) {
    director->runWithScene(stage("a"));
    EXPECT_EQ(frame(), "loop, a enters, ");
    director->pushScene(stage("b"));
    EXPECT_EQ(frame(), "loop, a exits, b enters, ");
    director->replaceScene(stage("lost"));
    director->replaceScene(stage("c"));
    EXPECT_EQ(frame(), "loop, b exits, b cleaned, c enters, ");
    director->popScene();
    EXPECT_EQ(frame(), "loop, c exits, c cleaned, a enters, ");
    // What comes and goes within a frame leaves the shown scene alone.
    director->pushScene(stage("hasty"));
    director->popScene();
    EXPECT_EQ(frame(), "loop, ");

    for (const char* name : {"d", "e", "f"}) director->pushScene(stage(name));
    frame();
    director->pushScene(stage("hasty"));
    director->popToSceneStackLevel(4);
    director->popToRootScene();
    EXPECT_EQ(events.find("f exits"), std::string::npos) << "it is still shown";
    EXPECT_EQ(frame(), "loop, f exits, f cleaned, a enters, ");
    EXPECT_EQ(Stage::alive, 1);

    // A new scene may come in the frame in which the last one was popped.
    director->popScene();
    director->replaceScene(stage("g"));
    EXPECT_EQ(director->getRunningScene()->getName(), "a");
    frame();
    EXPECT_EQ(Stage::alive, 0) << "popping the last scene ends the game";
}

TEST_F(DirectorTest, TransitionsMoveTheirScenesThemselves) {
    director->runWithScene(stage("a"));
    frame();
    Scene* next = stage("b");
    director->replaceScene(stage("transition", next));
    EXPECT_EQ(frame(), "loop, transition enters, ");
    director->replaceScene(next);
    EXPECT_EQ(frame(), "loop, transition exits, transition cleaned, ");
}

TEST_F(DirectorTest, FrameHasItsOrder) {
    auto* view = new View;
    director->setOpenGLView(view);
    director->setWinSize({960, 640});
    Scheduler* scheduler = director->getScheduler();
    const auto schedule = [&](bool paused) {
        scheduler->schedulePerFrame([](float) { events += "update, "; }, this, 0, paused);
    };
    schedule(false);
    EXPECT_EQ(frame(), "poll, ") << "no frames before the animation starts";
    director->runWithScene(stage("a"));
    EXPECT_EQ(frame(), "poll, loop, update, a enters, swap, ");
    director->setNotSwapBuffer(true);
    EXPECT_EQ(frame(), "poll, loop, update, ");
    director->setNotSwapBuffer(false);
    director->setNotRender(true);
    director->replaceScene(stage("b"));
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
        director->runWithScene(stage("a"));
        frame();
        director->pushScene(stage("b"));
        frame();
        director->setNotificationNode(stage("notification"));
        director->pushScene(stage("next"));
        director->getScheduler()->schedule([](float) { FAIL(); }, this, 0, false, "timer");
        // What a worker has begun is delivered while the caches are still there.
        int delivered = 0;
        const RefPtr<Stage> waiting = stage("waiting");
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
    Stage* scene = stage("a");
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

TEST_F(DirectorTest, PointsInWindowAndScene) {
    for (const int projection : {Director::PROJECTION_2D, Director::PROJECTION_3D}) {
        director->setProjection(projection);
        // The 3D eye stands so near that a point in the corner is off by less than one.
        const float tolerance = projection == Director::PROJECTION_3D ? 1 : 0.01f;
        EXPECT_TRUE(director->convertToGL({10, 20}).fuzzyEquals({10, 620}, tolerance)) << projection;
        EXPECT_TRUE(director->convertToUI({10, 620}).fuzzyEquals({10, 20}, tolerance)) << projection;
    }
    EXPECT_NEAR(director->getZEye(), 553.35, 0.01);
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
