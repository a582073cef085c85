#include <gtest/gtest.h>

#include "actions/ActionEase.h"
#include "actions/ActionFloat.h"
#include "actions/Blink.h"
#include "actions/CSignal.h"
#include "actions/CallFunc.h"
#include "actions/CurveAction.h"
#include "actions/DelayTime.h"
#include "actions/FadeTo.h"
#include "actions/Follow.h"
#include "actions/MoveBy.h"
#include "actions/Repeat.h"
#include "actions/ReverseTime.h"
#include "actions/RotateBy.h"
#include "actions/ScaleTo.h"
#include "actions/Sequence.h"
#include "actions/SkewBy.h"
#include "actions/Spawn.h"
#include "actions/Speed.h"
#include "actions/TargetedAction.h"
#include "actions/TintTo.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "scene/ActionManager.h"
#include "scene/Director.h"

using namespace engine;

namespace {

class ActionsTest : public testing::Test {
protected:
    /// Runs the action and gives the frames' times one after another; the first step always counts as 0.
    void run(Action* action, std::initializer_list<float> times) {
        ASSERT_NE(action, nullptr);
        manager.addAction(action, node, false);
        manager.update(0);
        for (float time : times) manager.update(time);
    }
    FiniteTimeAction* letter(char name) {
        return CallFunc::create([=, this] { log += name; });
    }
    bool at(float x, float y) { return node->getPosition().fuzzyEquals({x, y}, 1e-3f); }

    ActionManager manager;
    Node* node = Node::create();
    std::string log;
};

}  // namespace

TEST_F(ActionsTest, PropertiesReachTheirEnds) {
    struct Case {
        const char* what;
        ActionInterval* action;
        std::function<float()> value;
        float half, end;
    };
    node->setRotation(350);
    node->setScale(3);
    node->setSkewX(190);
    const Case cases[] = {
        {"x", MoveBy::create(1, Vec2(100, 0)), [&] { return node->getPositionX(); }, 50, 100},
        {"x again", MoveTo::create(1, Vec2(0, 0)), [&] { return node->getPositionX(); }, 50, 0},
        {"the shorter turn", RotateTo::create(1, 10), [&] { return node->getRotation(); }, 360, 370},
        {"a turn", RotateBy::create(1, -370), [&] { return node->getRotation(); }, 185, 0},
        {"3D turn", RotateBy::createWithAngle3D(1, {0, 90, 0}), [&] { return node->getRotation3D().y; }, 45, 90},
        {"skew", SkewTo::create(1, 20, 0), [&] { return node->getSkewX(); }, 15, 20},
        {"skew by", SkewBy::create(1, 20, 0), [&] { return node->getSkewX(); }, 30, 40},
        {"scale by", ScaleBy::create(1, 2), [&] { return node->getScaleX(); }, 4.5f, 6},
        {"scale", ScaleTo::create(1, 1), [&] { return node->getScaleY(); }, 3.5f, 1},
        {"fade", FadeTo::create(1, 0), [&] { return node->getOpacity(); }, 127, 0},
        {"red", TintTo::create(1, {55, 0, 0}), [&] { return node->getColor().r; }, 155, 55},
        {"red by", TintBy::create(1, 101, 0, 0), [&] { return node->getColor().r; }, 105, 156},
        {"jump", JumpBy::create(1, {0, 0}, 50, 1), [&] { return node->getPositionY(); }, 50, 0},
        {"curve", BezierBy::create(1, {{80, 0}, {0, 80}, {80, 80}}), [&] { return node->getPositionY(); }, 60, 0},
    };
    for (const Case& item : cases) {
        run(item.action, {0.5f});
        EXPECT_NEAR(item.value(), item.half, 1e-3) << item.what;
        manager.update(0.5f);
        EXPECT_NEAR(item.value(), item.end, 1e-3) << item.what;
        EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 0) << item.what;
    }
}

TEST_F(ActionsTest, MovesAddUp) {
    manager.addAction(MoveBy::create(1, Vec2(100, 0)), node, false);
    run(MoveBy::create(1, Vec2(0, 100)), {0.5f});
    node->setPositionX(node->getPositionX() + 7);
    manager.update(0.5f);
    EXPECT_TRUE(at(107, 100));
}

TEST_F(ActionsTest, AMoveMayFindANewEnd) {
    MoveTo* move = MoveTo::create(2, Vec2(100, 0));
    move->setEndPos({9, 9, 9});  // Not running yet.
    run(move, {1});
    EXPECT_TRUE(at(50, 0));
    move->setEndPos({0, 100, 0});
    manager.update(0.5f);
    EXPECT_TRUE(at(50, 0)) << "it turns where it is";
    manager.update(0.25f);
    EXPECT_TRUE(at(25, 50));
    manager.update(0.25f);
    EXPECT_TRUE(at(0, 100));
}

TEST_F(ActionsTest, SequencesRunEverythingInOrderWhateverTheFrames) {
    const auto make = [&] {
        return Sequence::create({letter('a'), MoveBy::create(1, Vec2(100, 0)), letter('b'), letter('c'),
                                 DelayTime::create(0.5f), MoveBy::create(0.5f, Vec2(0, 10)), letter('d')});
    };
    run(make(), {});
    EXPECT_EQ(log, "a");
    manager.update(1);
    EXPECT_EQ(log, "abc");
    EXPECT_TRUE(at(100, 0));
    manager.update(1);
    EXPECT_EQ(log, "abcd");
    log.clear();
    run(make(), {100});
    EXPECT_EQ(log, "abcd");
    EXPECT_TRUE(at(200, 20));
    log.clear();
    node->setPosition(0, 0);
    std::vector<float> frames(70, 0.03f);
    run(make(), {});
    for (float frame : frames) manager.update(frame);
    EXPECT_EQ(log, "abcd");
    EXPECT_TRUE(at(100, 10));
}

TEST_F(ActionsTest, CompositesOfWhatCantTurnBackDontEither) {
    auto* there = Sequence::create({MoveBy::create(1, Vec2(5, 0)), letter('a')});
    run(there->reverse(), {1});
    EXPECT_EQ(log, "a");
    EXPECT_TRUE(at(-5, 0));
    ActionInterval* oneWay = MoveTo::create(1, Vec2(5, 0));
    EXPECT_EQ(Sequence::create({oneWay, letter('a')})->reverse(), nullptr);
    EXPECT_EQ(Spawn::create({oneWay})->reverse(), nullptr);
    EXPECT_EQ(Repeat::create(oneWay, 2)->reverse(), nullptr);
    EXPECT_EQ(RepeatForever::create(oneWay)->reverse(), nullptr);
    EXPECT_EQ(TargetedAction::create(node, oneWay)->reverse(), nullptr);
    EXPECT_EQ(Speed::create(oneWay, 2)->reverse(), nullptr);
    EXPECT_EQ(Sequence::create({}), nullptr);
    EXPECT_EQ(Sequence::create({nullptr}), nullptr);
}

TEST_F(ActionsTest, SpawnsTakeAsLongAsTheLongest) {
    auto* spawn = Spawn::create({MoveBy::create(1, Vec2(10, 0)), MoveBy::create(3, Vec2(0, 30)), letter('a')});
    EXPECT_EQ(spawn->getDuration(), 3);
    run(spawn, {1});
    EXPECT_TRUE(at(10, 10));
    manager.update(2);
    EXPECT_TRUE(at(10, 30));
    EXPECT_EQ(log, "a");
    run(Spawn::create({letter('b'), letter('c')}), {1});
    EXPECT_EQ(log, "abc");
}

TEST_F(ActionsTest, ALeapOverBillionsOfRunsDoesNotHoldTheFrame) {
    run(Repeat::create(MoveBy::create(1, Vec2(1, 0)), ~0u), {0.5f, 1e10f});
    EXPECT_TRUE(at(100'000, 0));
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 0);
}

TEST_F(ActionsTest, Repeats) {
    run(Repeat::create(MoveBy::create(1, Vec2(10, 0)), 3), {0.5f});
    EXPECT_TRUE(at(5, 0));
    manager.update(1);
    EXPECT_TRUE(at(15, 0));
    manager.update(5);
    EXPECT_TRUE(at(30, 0));
    EXPECT_EQ(manager.getNumberOfRunningActionsInTarget(node), 0);

    run(Repeat::create(letter('a'), 4), {1});
    EXPECT_EQ(log, "aaa") << "one less than asked for";
    run(Repeat::create(letter('b'), 0), {1});
    run(Repeat::create(letter('b'), ~0u), {1});
    run(Repeat::create(makeAction<Call>(), ~0u), {1});
    EXPECT_EQ(log, "aaa");

    node->setPosition(0, 0);
    run(RepeatForever::create(MoveBy::create(1, Vec2(10, 0))), {2.5f});
    EXPECT_TRUE(at(15, 0)) << node->getPositionX() << "the rest of a long frame, without the whole runs in it";
}

TEST_F(ActionsTest, FadesTurnBackToWhereTheyStarted) {
    node->setOpacity(100);
    FadeOut* out = FadeOut::create(1);
    run(Sequence::create({out, out->reverse()}), {1, 1});
    EXPECT_EQ(node->getOpacity(), 100);
}

TEST_F(ActionsTest, FadesAndTintsStayAtTheirEndsWhenTheirEaseOvershoots) {
    node->setOpacity(0);
    node->setColor(Color3B::BLACK);
    run(Spawn::create({EaseElasticOut::create(FadeIn::create(1)), EaseBackOut::create(TintTo::create(1, {255, 9, 9}))}),
        {0.5f});
    for (int frame = 0; frame < 10; ++frame) {
        EXPECT_GT(node->getOpacity(), 200);
        EXPECT_GT(node->getColor().r, 200);
        manager.update(0.05f);
    }
}

TEST_F(ActionsTest, Wrappers) {
    Node* other = Node::create();
    run(TargetedAction::create(other, MoveBy::create(1, Vec2(10, 0))), {1});
    EXPECT_EQ(other->getPositionX(), 10);
    EXPECT_TRUE(at(0, 0));
    run(TargetedAction::create(nullptr, MoveBy::create(1, Vec2(10, 0))), {1});
    EXPECT_TRUE(at(0, 0));

    run(Speed::create(MoveBy::create(1, Vec2(10, 0)), 2), {0.5f});
    EXPECT_TRUE(at(10, 0));

    run(ReverseTime::create(MoveTo::create(1, Vec2(50, 0))), {});
    EXPECT_TRUE(at(50, 0));
    manager.update(1);
    EXPECT_TRUE(at(10, 0));

    std::vector<float> numbers;
    run(ActionFloat::create(1, 0, 10, [&](float number) { numbers.push_back(number); }), {0.5f, 0.5f});
    EXPECT_EQ(numbers, std::vector<float>({0, 5, 10}));

    run(Blink::create(1, 2), {0.1f});
    EXPECT_FALSE(node->isVisible());
    manager.update(0.2f);
    EXPECT_TRUE(node->isVisible());
    manager.update(0.3f);
    manager.update(0.4f);
    EXPECT_TRUE(node->isVisible());
}

TEST_F(ActionsTest, ASharedPartBelongsToWhoStartedItLast) {
    MoveBy* move = MoveBy::create(1, Vec2(100, 0));
    run(Sequence::create({move, letter('a')}), {});
    {
        const AutoreleasePool pool;
        Node* other = Node::create();
        manager.addAction(move, other, false);
        manager.update(0);
        manager.update(0.5f);
        manager.removeAllActionsFromTarget(other, false);
        manager.update(0.25f);
        EXPECT_EQ(other->getPositionX(), 50);
    }
    DeleteQueue::getInstance().flush();
    manager.update(0.25f);
    EXPECT_TRUE(at(0, 0));
    EXPECT_EQ(log, "a");
}

TEST_F(ActionsTest, AnInstantActionThatASequenceHasUsedUpDoesNothing) {
    ToggleVisibility* toggle = ToggleVisibility::create();
    manager.addAction(Sequence::create({toggle, DelayTime::create(1)}), node, false);
    run(toggle, {});
    EXPECT_FALSE(node->isVisible());
}

TEST_F(ActionsTest, ACallbackMayStartItsActionAnew) {
    Action* action = nullptr;
    CallFunc* again = CallFunc::create([&] {
        manager.removeAllActionsFromTarget(node, false);
        manager.addAction(action, node, false);
    });
    action = Sequence::create({letter('a'), DelayTime::create(1), again, letter('b'), DelayTime::create(1)});
    run(action, {1, 1});
    EXPECT_EQ(log, "aaa");

    log.clear();
    manager.removeAllActions();
    action = Repeat::create(Sequence::create({DelayTime::create(1), letter('c'), again}), 3);
    run(action, {5, 5});
    EXPECT_EQ(log, "cc");
}

TEST_F(ActionsTest, EasesSwingThroughComposites) {
    const auto move = [](float part) { return MoveBy::create(part, Vec2(100 * part, 0)); };
    for (ActionInterval* way : std::initializer_list<ActionInterval*>{
             Sequence::create({move(0.5f), move(0.5f)}), Spawn::create({move(1)}), Repeat::create(move(0.25f), 4)}) {
        node->setPosition(0, 0);
        run(EaseElasticIn::create(way), {0.85f});
        EXPECT_NEAR(node->getPositionX(), -35.36, 0.01);
        manager.update(1);
        EXPECT_TRUE(at(100, 0));
    }
    run(EaseElasticOut::create(Sequence::create({move(0.5f), move(0.5f)})), {0.1f});
    EXPECT_TRUE(at(225, 0));
}

TEST_F(ActionsTest, ATurnEndsASkewedRotation) {
    node->setRotationSkewX(10);
    node->setRotationSkewY(30);
    run(RotateTo::create(1, 10), {1});
    EXPECT_EQ(node->getRotationSkewY(), 10);
}

TEST_F(ActionsTest, FollowsWithinItsBounds) {
    Director::getInstance()->setWinSize({100, 100});
    Node* hero = Node::create();
    hero->setPosition(500, 20);
    manager.addAction(Follow::create(hero), node, false);
    manager.update(0);
    EXPECT_TRUE(at(-450, 30));
    manager.addAction(Follow::create(hero, {0, 0, 300, 50}), node, false);
    manager.update(0);
    EXPECT_TRUE(at(-200, 25)) << "a low layer stands in the middle";
}

TEST_F(ActionsTest, AnEaseInsideASwingingOneKeepsTheNodeOnItsWay) {
    const auto move = [] { return MoveBy::create(1, Vec2(100, 0)); };
    ActionInterval* const eases[] = {EaseOut::create(move(), 2), EaseInOut::create(move(), 2.5f),
                                     EaseIn::create(move(), -1), EaseCircleActionIn::create(move()),
                                     EaseCircleActionOut::create(move())};
    for (ActionInterval* ease : eases) {
        node->setPosition(0, 0);
        run(EaseBackInOut::create(ease), {0.125f, 0.75f, 0.125f});
        EXPECT_NEAR(node->getPositionX(), 100, 0.01);
    }
}

TEST_F(ActionsTest, AnUpdaterMayEndItsSignal) {
    struct Ender : ActionUpdateProtocol {
        void applyValue(Node&, float) override {
            ++calls;
            signal->stop();
        }
        Action* signal = nullptr;
        int calls = 0;
    };
    const auto ender = RefPtr<Ender>::adopt(new Ender);
    Call* signal = makeAction<Call>();
    ender->signal = signal;
    signal->connect(ender);
    signal->connect(ender);
    run(signal, {});
    EXPECT_EQ(ender->calls, 1);
}
