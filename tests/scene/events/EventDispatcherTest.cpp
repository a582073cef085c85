#include "scene/events/EventDispatcher.h"

#include <gtest/gtest.h>

#include "base/AutoreleasePool.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "scene/events/EventCustom.h"
#include "scene/events/EventListenerCustom.h"
#include "scene/events/EventListenerKeyboard.h"
#include "scene/events/EventListenerTouch.h"
#include "scene/events/EventTouch.h"
#include "scene/events/Touch.h"

using namespace engine;

namespace {

using Code = EventTouch::EventCode;

class EventDispatcherTest : public testing::Test {
protected:
    void SetUp() override {
        director->setWinSize({100, 100});
        scene = Scene::create();
        director->runWithScene(scene);
        director->setNotRender(true);
        director->drawScene();  // The scene runs from here on.
        dispatcher->setEnabled(true);
        touch->setTouchInfo(3, 0, 0);
    }
    void TearDown() override {
        dispatcher->removeAllEventListeners();
        director->setNotRender(false);
    }

    Node* addNode(Node* parent, int z = 0) {
        Node* node = Node::create();
        parent->addChild(node, z);
        return node;
    }
    /// Writes its letter down for every touch that it is offered, and claims it when told so.
    EventListenerTouchOneByOne* listen(Node* node, char letter, bool claims = false) {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->onTouchBegan = [=, this](Touch*, Event*) { return log += letter, claims; };
        listener->onTouchMoved = [=, this](Touch*, Event*) { log += letter; };
        listener->onTouchEnded = listener->onTouchMoved;
        dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
        return listener;
    }
    EventListenerCustom* listenTo(const char* name, int priority, std::function<void(EventCustom*)> callback) {
        auto* listener = EventListenerCustom::create(name, std::move(callback));
        dispatcher->addEventListenerWithFixedPriority(listener, priority);
        return listener;
    }
    std::string send(Code code, std::vector<Touch*> touches) {
        log.clear();
        EventTouch event(code, std::move(touches));
        dispatcher->dispatchEvent(&event);
        return log;
    }
    std::string send(Code code) { return send(code, {touch}); }
    std::string send(const char* name) {
        log.clear();
        dispatcher->dispatchCustomEvent(name);
        return log;
    }

    Director* director = Director::getInstance();
    EventDispatcher* dispatcher = director->getEventDispatcher();
    Scene* scene = nullptr;
    RefPtr<Touch> touch = RefPtr<Touch>::adopt(new Touch);
    std::string log;
};

}  // namespace

TEST_F(EventDispatcherTest, TouchesReachTheFrontmostFirst) {
    Node* back = addNode(scene);
    Node* front = addNode(scene);
    Node* behindFront = addNode(front, -1);
    Node* top = addNode(back);
    top->setGlobalZOrder(1);
    listen(back, 'd');
    listen(front, 'b');
    listen(behindFront, 'c');
    listen(top, 'a');
    EXPECT_EQ(send(Code::BEGAN), "abcd");
    send(Code::BEGAN);  // By now nothing waits to be sorted.
    scene->reorderChild(back, 5);
    EXPECT_EQ(send(Code::BEGAN), "adbc");
    front->setVisible(false);
    EXPECT_EQ(send(Code::BEGAN), "ad");
    top->setCameraMask(2);
    EXPECT_EQ(send(Code::BEGAN), "d") << "no camera draws the topmost node any more";
}

TEST_F(EventDispatcherTest, AClaimedTouchStaysWithItsTaker) {
    Node* back = addNode(scene);
    Node* front = addNode(scene);
    listen(back, 'b', true);
    EventListenerTouchOneByOne* taker = listen(front, 'a', true);
    EXPECT_EQ(send(Code::BEGAN), "ab") << "claiming alone keeps it from nobody";
    EXPECT_EQ(send(Code::MOVED), "ab");
    send(Code::ENDED);
    taker->setSwallowTouches(true);
    EXPECT_EQ(send(Code::BEGAN), "a");
    front->setVisible(false);
    EXPECT_EQ(send(Code::MOVED), "a");
    EXPECT_EQ(send(Code::ENDED), "a");
    EXPECT_EQ(send(Code::MOVED), "") << "its end frees the touch";
    front->setVisible(true);

    // Those who hear all touches together get what was left.
    size_t together = 0;
    auto* all = EventListenerTouchAllAtOnce::create();
    all->onTouchesBegan = [&](auto& touches, Event*) { together = touches.size(); };
    dispatcher->addEventListenerWithSceneGraphPriority(all, back);
    taker->onTouchBegan = [&](Touch* offered, Event*) { return offered == touch; };
    const RefPtr<Touch> other = RefPtr<Touch>::adopt(new Touch);
    send(Code::BEGAN, {touch, other});
    EXPECT_EQ(together, 1u);
}

TEST_F(EventDispatcherTest, AClaimLastsAsLongAsItsTouch) {
    // Two cameras see the node, so it is asked twice.
    Camera* second = Camera::create();
    second->setCameraFlag(2);
    scene->addChild(second);
    Node* node = addNode(scene);
    node->setCameraMask(3);
    EventListenerTouchOneByOne* taker = listen(node, 'a');
    bool first = true;
    taker->onTouchBegan = [&](Touch*, Event*) { return std::exchange(first, false); };
    send(Code::BEGAN);
    EXPECT_EQ(send(Code::MOVED), "aa");
    dispatcher->setEnabled(false);
    send(Code::ENDED);
    dispatcher->setEnabled(true);
    send(Code::BEGAN);
    EXPECT_EQ(send(Code::MOVED), "") << "a new touch, which nobody claimed";
    taker->onTouchBegan = [](Touch*, Event*) { return true; };
    send(Code::BEGAN);
    EXPECT_EQ(send(Code::ENDED), "aa") << "as many ends as beginnings";
}

TEST_F(EventDispatcherTest, ListenersRestWithTheirNode) {
    Node* node = addNode(scene);
    const RefPtr<Node> kept = node;
    EventListenerTouchOneByOne* listener = listen(node, 'a');
    node->removeFromParentAndCleanup(false);
    EXPECT_EQ(send(Code::BEGAN), "");
    scene->addChild(node);
    EXPECT_EQ(send(Code::BEGAN), "a");
    listener->setEnabled(false);
    EXPECT_EQ(send(Code::BEGAN), "");
}

TEST_F(EventDispatcherTest, ListenersMayComeAndGoDuringADelivery) {
    RefPtr<EventListenerCustom> second;
    RefPtr<EventListenerCustom> first = listenTo("x", 1, [&](EventCustom*) {
        log += 'a';
        dispatcher->removeEventListener(second);
        dispatcher->removeEventListener(first);
        dispatcher->removeEventListener(first);
        listenTo("x", -1, [&](EventCustom*) { log += 'c'; });
        if (log == "a") dispatcher->dispatchCustomEvent("y");
    });
    second = listenTo("x", 2, [&](EventCustom*) { log += 'b'; });
    listenTo("x", 3, [&](EventCustom*) { log += 'd'; });
    listenTo("y", 2, [&](EventCustom*) { log += '2'; });
    listenTo("y", 1, [&](EventCustom*) { log += '1'; });
    EXPECT_EQ(send("x"), "a12d");
    EXPECT_EQ(send("x"), "cd");
    EXPECT_EQ(second->getReferenceCount(), 2u) << "ours and the pool's";
    dispatcher->addEventListenerWithFixedPriority(second, 9);
    EXPECT_EQ(send("x"), "cdb");

    listenTo("throws", 1, [&](EventCustom*) {
        listenTo("x", 10, [&](EventCustom*) { log += 'e'; });
        throw std::runtime_error("broken");
    });
    EXPECT_THROW(send("throws"), std::runtime_error);
    EXPECT_EQ(send("x"), "cdbe");
}

TEST_F(EventDispatcherTest, StoppingAnEventLastsForOneDelivery) {
    bool stops = true;
    listenTo("x", 1, [&](EventCustom* event) {
        log += 'a';
        if (stops) event->stopPropagation();
    });
    listenTo("x", 2, [&](EventCustom*) { log += 'b'; });
    EventCustom event("x");
    dispatcher->dispatchEvent(&event);
    stops = false;
    dispatcher->dispatchEvent(&event);
    EXPECT_EQ(log, "aab");
}

TEST_F(EventDispatcherTest, RefusesWhatCantBeOrdered) {
    EventListenerCustom* listener = listenTo("x", 0, [&](EventCustom*) { log += 'a'; });
    EXPECT_FALSE(listener->isRegistered());
    dispatcher->addEventListenerWithFixedPriority(listener, 1);
    dispatcher->addEventListenerWithFixedPriority(listener, 2);
    EXPECT_EQ(send("x"), "a");
    EXPECT_FALSE(dispatcher->addCustomEventListener("x", nullptr)->isRegistered());
}

TEST_F(EventDispatcherTest, CustomEventsCantPassForInput) {
    EXPECT_FALSE(listenTo("__cc_touch_one_by_one", 1, [](EventCustom*) {})->isRegistered());
    auto* keys = EventListenerKeyboard::create();
    keys->onKeyPressed = keys->onKeyReleased = [&](KeyCode, Event*) { log += 'k'; };
    dispatcher->addEventListenerWithFixedPriority(keys, 1);
    EXPECT_EQ(send("__cc_keyboard"), "");
}
