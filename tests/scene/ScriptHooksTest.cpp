#include "scene/ScriptHooks.h"

#include "base/Scheduler.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "script/PythonHold.h"
#include "support/ScriptTest.h"

using namespace engine;

namespace {

class ScriptHooksTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        ASSERT_TRUE(
            run("calls = []\n"
                "class Game:\n"
                "  def hook(self, *given):\n"
                "    calls.append(given)\n"
                "    return False\n"
                "  OnKeyPressed = OnMouseScroll = hook\n"
                "game = Game()"));
    }
    void TearDown() override {
        hooks.clear();
        ScriptTest::TearDown();
    }
    void set(ScriptHooks::Hook hook, const char* expression) {
        hooks.set(hook, PyOwned(PyRun_String(expression, Py_eval_input, names.get(), names.get())).get());
    }
    /// What scripts were called with since the last time.
    std::string calls() {
        const std::string text = eval("calls");
        run("del calls[:]");
        return text;
    }

    ScriptHooks hooks;
};

}  // namespace

TEST_F(ScriptHooksTest, TellsScriptsWhatHappens) {
    for (int hook = 0; hook < ScriptHooks::HOOK_COUNT; ++hook) set(ScriptHooks::Hook(hook), "game.hook");
    hooks.applicationDidEnterBackground();
    hooks.onMemoryWarning();
    hooks.audioSessionInterrupt(true, false);
    hooks.savePushToken("token", true);
    EXPECT_EQ(calls(), "[(), (0,), (1, 0)]");
    Scheduler::getMain()->update(0);
    EXPECT_EQ(calls(), "[(1, 'token')]");
    EXPECT_EQ(hooks.getPushToken(), "token");

    hooks.checkFrameTime(2);
    hooks.enableFrameOverTimeCheck(true, 1);
    hooks.checkFrameTime(0.5f);
    hooks.checkFrameTime(1.5f);
    EXPECT_EQ(calls(), "[(1.5,)]");

    hooks.setKeyPressedTarget(PyDict_GetItemString(names.get(), "game"));
    hooks.setMouseScrollTarget(PyDict_GetItemString(names.get(), "game"));
    hooks.onKeyPressed(116);
    hooks.onAltAndKeyPressed(5);
    hooks.onMouseScroll(0, -1);
    EXPECT_EQ(calls(), "[(116,), (0.0, -1.0)]");

    run("del game");
    hooks.onKeyPressed(116);
    hooks.applicationDidEnterBackground();
    EXPECT_EQ(calls(), "[]");
}

TEST_F(ScriptHooksTest, RefusesWhatCannotBeCalled) {
    set(ScriptHooks::ENTER_FOREGROUND, "game.hook");
    testing::internal::CaptureStdout();
    set(ScriptHooks::ENTER_FOREGROUND, "5");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Can't call SetAppEnterForeTarget!!\n");
    hooks.applicationWillEnterForeground();
    set(ScriptHooks::ENTER_FOREGROUND, "None");
    hooks.applicationWillEnterForeground();
    EXPECT_EQ(calls(), "[()]");
}

TEST_F(ScriptHooksTest, AddressesAndShortcutsWaitForTheScripts) {
    EXPECT_TRUE(hooks.openUrl("game://server/path", "browser"));
    hooks.onTouchShortcut("play");
    set(ScriptHooks::OPEN_URL, "lambda *given: calls.append(given) or True");
    set(ScriptHooks::TOUCH_SHORTCUT, "game.hook");
    EXPECT_EQ(calls(), "[('server/path', 'browser'), ('play',)]");
    set(ScriptHooks::OPEN_URL, "game.hook");
    EXPECT_EQ(calls(), "[]");
    EXPECT_FALSE(hooks.openUrl("plain", ""));
    EXPECT_EQ(calls(), "[('plain', '')]");
}

// Other threads of the scripts run while a frame is drawn, and a script that asks for a frame goes on afterwards.
TEST_F(ScriptHooksTest, FrameGivesTheInterpreterBackAsItWas) {
    struct Watched : Scene {
        void visit(Renderer*, const Mat4&, uint32_t) override { heldWhileDrawing = PythonThread::isHeld(); }
        bool heldWhileDrawing = true;
    };
    PyEval_InitThreads();
    PythonThread::setThreaded(true);
    Director* director = Director::getInstance();
    const RefPtr<Watched> scene = RefPtr<Watched>::adopt(new Watched);
    bool heldInUpdate = false;
    director->getScheduler()->schedulePerFrame([&](float) { heldInUpdate = PythonThread::isHeld(); }, this, 0, false);
    director->setNotRender(true);
    director->runWithScene(scene);

    director->updateWithoutDrawing();
    EXPECT_TRUE(PythonThread::isHeld());
    PythonThread::release();
    director->mainLoop();
    EXPECT_TRUE(heldInUpdate);
    EXPECT_FALSE(scene->heldWhileDrawing);
    EXPECT_FALSE(PythonThread::isHeld());

    PythonThread::setThreaded(false);
    director->setNotRender(false);
    director->reset();
    director->initValues();
}
