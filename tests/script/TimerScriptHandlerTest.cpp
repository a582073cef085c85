#include "script/TimerScriptHandler.h"

#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "script/ScriptType.h"
#include "support/ScriptTest.h"

using namespace engine;

namespace {

constexpr ScriptMethod timerMethods[] = {
    method<"TimerScriptHandler", "Release", [](TimerScriptHandler& timer) { timer.scriptRelease(); }>("Release"),
};
ScriptType timerType{
    .name = "CTimerScriptHandler", .wraps = &scriptTypeOf<TimerScriptHandler>, .methods = timerMethods};

class TimerScriptHandlerTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        ASSERT_TRUE(cRef.prepare() && timerType.prepare());
        set("target", wrapRef(target.get(), &cRef));
        ASSERT_TRUE(
            run("calls = []\n"
                "class Game:\n"
                "  answer = 1\n"
                "  def tick(self, node, time):\n"
                "    calls.append((node is target, time))\n"
                "    return self.answer\n"
                "game = Game()"));
    }
    void TearDown() override {
        scheduler->unscheduleAll();
        ScriptTest::TearDown();
        target = nullptr;
        DeleteQueue::getInstance().flush();
    }

    ScriptCallback callback(const char* expression) {
        return ScriptCallback(PyOwned(PyRun_String(expression, Py_eval_input, names.get(), names.get())).get());
    }
    TimerScriptHandler* schedule(const char* expression) {
        return scheduleScriptHandler(callback(expression), target, 1, Timer::repeatForever, 0, false);
    }
    void updates(int count) {
        for (int i = 0; i < count; ++i) scheduler->update(1);
    }

    Scheduler* scheduler = Scheduler::getMain();
    RefPtr<Ref> target = RefPtr<Ref>::adopt(new Ref);
};

}  // namespace

TEST_F(TimerScriptHandlerTest, GoesOnWhileTheAnswerIsTrue) {
    EXPECT_EQ(schedule("game.tick"), schedule("game.tick"));
    updates(3);
    EXPECT_EQ(eval("calls"), "[(True, 1.0), (True, 1.0)]");
    for (const char* answer : {"None", "0", "256", "'text'"}) {
        schedule("game.tick");
        run("calls = []; game.answer = " + std::string(answer));
        updates(4);
        EXPECT_EQ(eval("len(calls)"), "1") << answer;
    }
}

TEST_F(TimerScriptHandlerTest, EndsWithTheObjectItCalls) {
    schedule("game.tick");
    schedule("lambda node, time: calls.append('plain') or True");
    run("del game");
    updates(2);
    EXPECT_EQ(eval("calls"), "['plain']");
    run("del target");
    updates(1);
    EXPECT_EQ(eval("calls"), "['plain']");
    EXPECT_FALSE(scheduler->findTimer<Timer>(target, [](Timer&) { return true; }));
}

TEST_F(TimerScriptHandlerTest, ScriptsReleaseItFromInsideAndOutside) {
    for (const bool inside : {true, false}) {
        run("calls = []\n"
            "def tick(node, time):\n"
            "  calls.append(time)\n"
            "  if inside: timer.Release()\n"
            "  return True");
        set("inside", PyBool_FromLong(inside));
        set("timer", wrapRef(schedule("tick"), &timerType));
        updates(2);
        if (!inside) run("timer.Release()");
        updates(2);
        EXPECT_EQ(eval("len(calls)"), "1");
        run("del timer");
    }
}
