#include <gmock/gmock.h>

#include "base/AutoreleasePool.h"
#include "base/Scheduler.h"
#include "scene/Director.h"
#include "scene/Node.h"
#include "scene/events/EventCustom.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventKeyboard.h"
#include "scene/events/EventListener.h"
#include "scene/events/EventMotion.h"
#include "scene/events/EventMouse.h"
#include "script/PyWrapper.h"
#include "script/TimerScriptHandler.h"
#include "support/ScriptTest.h"

using namespace engine;

namespace {

/// `seen` collects what the scripts' listeners get.
class ScriptListenerTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        ASSERT_TRUE(
            run("from C_object import *\n"
                "seen = []\n"
                "def hear(event, *given): seen.append(given)\n"));
        dispatcher->setEnabled(true);
    }
    void TearDown() override {
        dispatcher->removeAllEventListeners();
        PoolManager::getInstance()->getCurrentPool()->clear();
        ScriptTest::TearDown();
    }

    EventListener* listen(const std::string& arguments) {
        EXPECT_TRUE(run("listener = CEventListener(" + arguments + ")"));
        auto* wrapper = PyWrapper::from(PyDict_GetItemString(names.get(), "listener"));
        auto* listener = static_cast<EventListener*>(wrapper->object);
        dispatcher->addEventListenerWithFixedPriority(listener, ++priority);
        return listener;
    }
    std::string send(Event&& event) {
        run("del seen[:]");
        dispatcher->dispatchEvent(&event);
        return eval("seen");
    }

    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    int priority = 0;
};

}  // namespace

TEST_F(ScriptListenerTest, EachKindTellsWhatHappened) {
    for (const char* arguments : {"3, hear", "4, hear", "5, hear", "8, hear, 'won'", "9, hear"}) listen(arguments);
    EXPECT_EQ(send(EventKeyboard(KeyCode::A, true)), "[(1, 124)]");

    EventMouse move(EventMouse::MouseEventType::MOVE);
    move.setCursorPosition(3, 4);
    EXPECT_EQ(send(std::move(move)), "[(3, [-1, 3.0, 4.0])]");
    EventMouse scroll(EventMouse::MouseEventType::SCROLL);
    scroll.setScrollData(0, -1);
    EXPECT_EQ(send(std::move(scroll)), "[(4, [-1, 0.0, 0.0, 0.0, -1.0])]");
    EXPECT_EQ(send(EventMouse(EventMouse::MouseEventType::NONE)), "[]");

    Acceleration acceleration;
    acceleration.x = 0.5;
    acceleration.z = 2;
    acceleration.timestamp = 9;
    EXPECT_EQ(send(EventAcceleration(&acceleration)), "[(0.5, 0.0, 9.0)]");
    Gyro gyro;
    gyro.z = 2;
    EXPECT_EQ(send(EventGyro(&gyro)), "[(0.0, 0.0, 2.0, 0.0)]");

    EXPECT_EQ(send(EventCustom("won")), "[(None,)]");
    EventCustom won("won");
    won.setPyUserData(names.get());
    run("seen.append(1)");
    dispatcher->dispatchEvent(&won);
    EXPECT_EQ(eval("seen[-1][0]['seen'] is seen"), "True");
}

TEST_F(ScriptListenerTest, ListenersShareTheEvent) {
    run("def keep(event, *given): seen.append(event); event.StopPropagation()");
    listen("8, lambda event, data: seen.append(event), 'x'");
    listen("8, keep, 'x'");
    listen("8, keep, 'x'");
    dispatcher->dispatchCustomEvent("x");
    EXPECT_EQ(eval("len(seen), seen[0] is seen[1]"), "(2, True)");
    EXPECT_EQ(eval("seen[0].IsStopped()"), "None") << "the event is gone";
}

TEST_F(ScriptListenerTest, AMethodIsCalledWhileItsObjectLives) {
    run("class Game(object):\n"
        "  def hear(self, event, *given): seen.append('old')\n"
        "game = Game()");
    listen("3, game.hear");
    EXPECT_EQ(send(EventKeyboard(KeyCode::A, true)), "['old']");
    run("Game.hear = lambda self, event, *given: seen.append('new')");
    EXPECT_EQ(send(EventKeyboard(KeyCode::A, true)), "['new']");
    run("del game");
    EXPECT_EQ(send(EventKeyboard(KeyCode::A, true)), "[]");
}

TEST_F(ScriptListenerTest, WhatCantHearIsntRegisteredAndSaysWhy) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(listen("1, hear")->isRegistered());
    EXPECT_FALSE(listen("3, 5")->isRegistered());
    for (const char* empty : {"0, hear", "10, hear", "8, hear"}) {
        EXPECT_EQ(eval(std::string("CEventListener(") + empty + ").IsEnabled()"), "None") << empty;
    }
    listen("3, hear");
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::ContainsRegex("type 1 .*to nodes.*type 3 .*called.*type 0 .*type 10 .*type 8 .*name"));
    EXPECT_EQ(eval("CEventListener('x')"), "Exception");
}

TEST_F(ScriptListenerTest, TimersRunWithTheirNode) {
    const RefPtr<Node> node = Node::create();
    set("node", wrapRef(node.get()));
    run("def tick(target, time): seen.append(target is node); return len(seen) < 2");
    const ScriptCallback tick(PyDict_GetItemString(names.get(), "tick"));
    TimerScriptHandler* timer = node->createPyCommand(tick, 1);
    EXPECT_EQ(node->createPyCommand(tick, 0), timer);
    Scheduler* scheduler = node->getScheduler();
    scheduler->update(1);
    EXPECT_EQ(eval("seen"), "[]") << "its node isn't in a scene";
    node->onEnter();
    for (int i = 0; i < 5; ++i) scheduler->update(1);
    EXPECT_EQ(eval("seen"), "[True, True]");
    node->unschedulePyCommand(tick);
    node->onExit();
}
