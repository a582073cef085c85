#include "scene/Node.h"

#include <gtest/gtest.h>

#include <optional>

#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "math/AffineTransform.h"
#include "scene/Camera.h"
#include "scene/Component.h"
#include "scene/Director.h"
#include "scene/Scene.h"

using namespace engine;

namespace {

/// Writes its name down whenever it draws itself.
struct Drawn : Node {
    Drawn(const char* name, std::string& log) : log(log) { setName(name); }
    void draw(Renderer*, const Mat4&, uint32_t) override { log += getName(); }
    std::string& log;
};

}  // namespace

TEST(Node, ChildFollowsItsParent) {
    Node* parent = Node::create();
    Node* child = Node::create();
    parent->addChild(child);
    parent->setPosition(10, 20);
    parent->setScale(2);
    child->setPosition(5, 5);
    EXPECT_TRUE(child->convertToWorldSpace({0, 0}).equals({20, 30}));
    EXPECT_TRUE(child->convertToNodeSpace({20, 30}).equals({0, 0}));
    parent->visit();
    parent->setRotation(90);  // Clockwise: (10, 10) in the parent turns to (10, -10).
    EXPECT_TRUE(child->convertToWorldSpace({0, 0}).fuzzyEquals({20, 10}, 1e-4f));
}

TEST(Node, WhatAVisitPassesByKnowsWhereItIs) {
    const RefPtr<Node> parent = Node::create();
    Node* child = Node::create();
    parent->addChild(child);
    parent->visit(nullptr, Mat4::IDENTITY, 0);
    child->setVisible(false);
    parent->setPosition(10, 20);
    parent->visit(nullptr, Mat4::IDENTITY, 0);
    EXPECT_TRUE(child->convertToWorldSpace({0, 0}).equals({10, 20}));
}

TEST(Node, AnchorTurnsAndScalesInPlace) {
    Node* node = Node::create();
    node->setContentSize({20, 10});
    node->setAnchorPoint({0.5f, 0.5f});
    node->setPosition(100, 100);
    node->setRotation(90);
    node->setScale(2);
    const Rect box = node->getBoundingBox();
    EXPECT_NEAR(box.getMidX(), 100, 1e-3);
    EXPECT_NEAR(box.size.width, 20, 1e-3);
    EXPECT_NEAR(box.size.height, 40, 1e-3);
    // Skewing takes another road to the same place.
    node->setSkewX(1e-5f);
    EXPECT_NEAR(node->getBoundingBox().getMidX(), 100, 1e-2);
}

TEST(Node, TransformIsPlaceTurnScaleAndAnchor) {
    const Vec3 turns[] = {{0, 0, 0}, {0, 0, 30}, {20, -50, 70}};
    for (const Vec3& turn : turns) {
        Node* node = Node::create();
        node->setPosition3D({3, 4, 5});
        node->setRotation3D(turn);
        node->setScaleX(2);
        node->setScaleY(3);
        node->setScaleZ(4);
        node->setContentSize({10, 20});
        node->setAnchorPoint({0.5f, 1});
        Mat4 expected;
        expected.translate(3, 4, 5);
        expected.rotate(node->getRotationQuat());
        expected.scale(2, 3, 4);
        expected.translate(-5, -20, 0);
        for (int i = 0; i < 16; ++i) EXPECT_NEAR(node->getNodeToParentTransform().m[i], expected.m[i], 1e-4) << i;
        EXPECT_TRUE(node->convertToWorldSpace({5, 20}).fuzzyEquals({3, 4}, 1e-4f));
    }
    // Each axis may turn by itself, which bends the node.
    Node* bent = Node::create();
    bent->setRotationSkewX(90);
    EXPECT_TRUE(bent->convertToWorldSpace({1, 0}).fuzzyEquals({1, 0}, 1e-4f));
    EXPECT_TRUE(bent->convertToWorldSpace({0, 1}).fuzzyEquals({1, 0}, 1e-4f));
}

TEST(Node, TransformsWaitOnTheStackWhileItDraws) {
    struct Painter : Node {
        void draw(Renderer*, const Mat4& transform, uint32_t) override {
            const auto stack = Director::MATRIX_STACK_MODELVIEW;
            EXPECT_EQ(_director->getMatrix(stack).m[12], transform.m[12]);
            _director->pushMatrix(stack);
            _director->loadIdentityMatrix(stack);
            _director->popMatrix(stack);
            EXPECT_EQ(_director->getMatrix(stack).m[12], 15);
            _director->loadIdentityMatrix(stack);
        }
    };
    const RefPtr<Node> parent = Node::create();
    const auto painter = RefPtr<Painter>::adopt(new Painter);
    parent->addChild(painter);
    parent->setPositionX(10);
    painter->setPositionX(5);
    parent->visit();
    EXPECT_EQ(painter->getModelViewTransform().m[12], 15);
    EXPECT_EQ(Director::getInstance()->getMatrix(Director::MATRIX_STACK_MODELVIEW).m[12], 0);
}

TEST(Node, DrawsInOrder) {
    std::string log;
    auto* parent = new Drawn("parent ", log);
    int z = 0;
    for (const char* name : {"one ", "zero ", "alsoOne ", "below "}) {
        auto* child = new Drawn(name, log);
        constexpr int order[] = {1, 0, 1, -1};
        parent->addChild(child, order[z++], std::string(name));
        child->release();
    }
    parent->visit();
    EXPECT_EQ(log, "below parent zero one alsoOne ");
    log.clear();
    parent->reorderChild(parent->getChildByName("one "), 1);
    parent->visit();
    EXPECT_EQ(log, "below parent zero alsoOne one ");
    parent->release();
}

TEST(Node, OnlyWhatMeetsTheClipRectangleDraws) {
    std::string log;
    const RefPtr<Node> parent = Node::create();
    for (const char* name : {"inside ", "outside "}) {
        const auto child = RefPtr<Drawn>::adopt(new Drawn(name, log));
        child->setContentSize({10, 10});
        child->setPositionX(*name == 'i' ? 15 : 25);
        parent->addChild(child);
    }
    const auto drawn = [&] {
        log.clear();
        parent->visit();
        return log;
    };
    parent->setClipRect({0, 0, 20, 20});
    EXPECT_EQ(drawn(), "inside ");
    parent->setClipRect({0, 0, 0, 0});
    EXPECT_EQ(drawn(), "");
    parent->resetClipRect();
    EXPECT_EQ(drawn(), "inside outside ");
}

TEST(Node, ACameraSeesWhatMovedWhileAnotherWasVisiting) {
    std::string log;
    const RefPtr<Camera> first = Camera::create(), second = Camera::create();
    second->setCameraFlag(2);
    const auto node = RefPtr<Drawn>::adopt(new Drawn("node ", log)),
               child = RefPtr<Drawn>::adopt(new Drawn("child ", log));
    node->addChild(child);
    node->setCameraMask(2, false);
    const auto visitedBy = [&](Camera* camera) {
        log.clear();
        Camera::setVisitingCamera(camera);
        node->visit(nullptr, Mat4::IDENTITY, 0);
        Camera::setVisitingCamera(nullptr);
        return log;
    };
    EXPECT_EQ(visitedBy(first), "child ") << "a child may show where its parent doesn't";
    child->setCameraMask(2);
    node->setStopVisitTreeOnDifferentCamera(true);
    node->setPositionX(7);
    EXPECT_EQ(visitedBy(first), "");
    EXPECT_EQ(visitedBy(second), "node child ");
    EXPECT_EQ(child->getModelViewTransform().m[12], 7);
}

TEST(Node, RefusesWhatWouldBreakTheTree) {
    Node* top = Node::create();
    Node* middle = Node::create();
    Node* leaf = Node::create();
    top->addChild(middle);
    middle->addChild(leaf);
    leaf->addChild(top);
    leaf->addChild(leaf, 0, 7);
    top->addChild(leaf, 0, 7);
    EXPECT_EQ(leaf->getChildrenCount(), 0);
    EXPECT_EQ(leaf->getParent(), middle);
    EXPECT_EQ(top->getChildrenCount(), 1);

    // A child outlives its parent within the same frame.
    std::string log;
    auto* dying = new Drawn("dying", log);
    const RefPtr<Node> orphan = Node::create();
    dying->addChild(orphan);
    dying->release();
    top->addChild(orphan);
    DeleteQueue::getInstance().flush();
    EXPECT_EQ(orphan->getParent(), top);
}

TEST(Node, FindsByPattern) {
    Node* top = Node::create();
    for (const char* name : {"enemy1", "enemy2", "tree"}) {
        Node* child = Node::create();
        top->addChild(child, 0, std::string(name));
        Node* part = Node::create();
        child->addChild(part, 0, std::string("arm"));
    }
    const auto count = [&](const char* pattern) {
        int found = 0;
        top->enumerateChildren(pattern, [&](Node*) { return ++found == 100; });
        return found;
    };
    EXPECT_EQ(count("enemy[[:digit:]]"), 2);
    EXPECT_EQ(count("//arm"), 3);
    EXPECT_EQ(count("tree/arm"), 1);
    EXPECT_EQ(count("tree/"), 0);
    EXPECT_EQ(count("arm/.."), 3);  // One level up: the arms' own parents are looked through.
    EXPECT_EQ(count("enemy["), 0);  // A bad pattern finds nothing.
}

TEST(Node, ColourAndOpacityCascade) {
    Node* parent = Node::create();
    Node* child = Node::create();
    child->setColor({128, 255, 255});
    parent->setCascadeOpacityEnabled(true);
    parent->setCascadeColorEnabled(true);
    parent->setOpacity(128);
    parent->setColor({255, 128, 0});
    parent->addChild(child);
    EXPECT_EQ(child->getDisplayedOpacity(), 128);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(128, 128, 0));
    parent->removeChild(child);
    EXPECT_EQ(child->getDisplayedOpacity(), 255);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(128, 255, 255));
}

TEST(Node, AChildKeepsNothingOfItsFormerParent) {
    std::string log;
    const auto child = RefPtr<Drawn>::adopt(new Drawn("child", log));
    const RefPtr<Node> next = Node::create();
    for (const bool dies : {false, true}) {
        auto* former = new Drawn("former", log);
        former->setCascadeOpacityEnabled(true);
        former->setCascadeColorEnabled(true);
        former->setOpacity(0);
        former->setColor({1, 2, 3});
        former->setClipRect({500, 500, 10, 10});
        former->addChild(child);
        if (!dies) former->removeAllChildren();
        former->release();
        DeleteQueue::getInstance().flush();

        next->addChild(child);
        log.clear();
        next->visit();
        EXPECT_EQ(log, "child") << dies;
        EXPECT_EQ(child->getDisplayedOpacity(), 255) << dies;
        EXPECT_EQ(child->getDisplayedColor(), Color3B(255, 255, 255)) << dies;
        next->removeChild(child);
    }
}

TEST(Node, TimersRunWhileItDoes) {
    const RefPtr<Node> parent = Node::create(), node = Node::create();
    int ticks = 0;
    const auto start = [&] { node->schedule([&](float) { ++ticks; }, "tick"); };
    const auto runs = [&] {
        ticks = 0;
        for (int frame = 0; frame < 2; ++frame) node->getScheduler()->update(0.1f);
        return ticks > 0;
    };
    start();
    parent->addChild(node);
    EXPECT_FALSE(runs());
    parent->onEnter();
    EXPECT_TRUE(runs());
    parent->removeChild(node, false);
    EXPECT_FALSE(runs());
    parent->addChild(node);
    EXPECT_TRUE(runs()) << "it only rested";
    parent->removeChild(node, true);
    parent->addChild(node);
    EXPECT_FALSE(runs()) << "the cleanup ended it";

    start();
    parent->destroyChild(node);
    EXPECT_TRUE(node->isDestroyed());
    EXPECT_FALSE(runs());
    start();
    parent->addChild(node);
    EXPECT_FALSE(node->isDestroyed());
    EXPECT_TRUE(runs());
    parent->destroy();
}

TEST(Node, ComponentsAreUpdatedWhileTheyBelongToIt) {
    struct Rival : Component {
        Rival(const char* name, const char* other, int& updates) : other(other), updates(updates) { setName(name); }
        void update(float) override {
            ++updates;
            getOwner()->removeComponent(other);
        }
        std::string other;
        int& updates;
    };
    int updates = 0;
    const RefPtr<Node> node = Node::create();
    const auto a = RefPtr<Rival>::adopt(new Rival("a", "b", updates));
    const auto b = RefPtr<Rival>::adopt(new Rival("b", "a", updates));
    EXPECT_TRUE(node->addComponent(a));
    EXPECT_FALSE(node->addComponent(a));
    EXPECT_TRUE(node->addComponent(b));
    node->update(0);
    EXPECT_EQ(updates, 1) << "whoever comes first removes the other";
    node->removeAllComponents();
    EXPECT_FALSE(a->getOwner() || b->getOwner() || node->getComponent("a") || node->removeComponent("b"));
}

TEST(Node, IsHitByASegment) {
    const RefPtr<Node> parent = Node::create();
    Node* node = Node::create();
    Node* child = Node::create();
    parent->addChild(node);
    node->addChild(child);
    parent->setPosition(100, 0);
    node->setContentSize({10, 10});
    child->setContentSize({20, 2});
    child->setPositionZ(-1);
    const struct {
        const char* what;
        Vec2 at;
        float length;  // Downwards from z = 10.
        bool recursive, first;
        int type;
        Rect rect;
        std::optional<float> hitZ;
    } cases[] = {
        {"the first hit", {101, 1}, 20, true, true, 0, {}, 0},
        {"the last hit", {101, 1}, 20, true, false, 0, {}, -1},
        {"the child alone", {115, 1}, 20, true, true, 0, {}, -1},
        {"without children", {115, 1}, 20, false, true, 0, {}, {}},
        {"a little too short", {109, 9}, 9.95f, false, true, 0, {}, 0},
        {"too short", {109, 9}, 9.8f, false, true, 0, {}, {}},
        {"pointing away", {109, 9}, -20, false, true, 0, {}, {}},
        {"beside the diamond", {109, 9}, 20, false, true, 1, {}, {}},
        {"in the diamond", {109, 5}, 20, false, true, 1, {}, 0},
        {"another rectangle", {97, -3}, 20, false, true, 0, {-5, -5, 4, 4}, 0},
    };
    for (const auto& c : cases) {
        Vec3 hit(1, 1, 1);
        const bool found = node->checkIntersectWithRay({c.at.x, c.at.y, 10}, {c.at.x, c.at.y, 10 - c.length}, hit,
                                                       c.recursive, c.first, c.type, c.rect);
        EXPECT_EQ(found, c.hitZ.has_value()) << c.what;
        EXPECT_LT(hit.distance(c.hitZ ? Vec3(c.at.x, c.at.y, *c.hitZ) : Vec3()), 1e-3) << c.what;
    }
}
