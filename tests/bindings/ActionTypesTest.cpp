#include <gmock/gmock.h>

#include "actions/CallFunc.h"
#include "base/DeleteQueue.h"
#include "script/PyWrapper.h"
#include "support/ScriptTest.h"

using namespace engine;
using testing::HasSubstr;

namespace {

/// Lines that run actions on a node, by hand.
class ActionTypesTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        ASSERT_TRUE(
            run("from C_object import *\n"
                "calls = []\n"
                "def p(*arguments): calls.append(arguments)\n"
                "n = CNode()\n"
                "def play(action, *times):\n"
                "  action.StartWithTarget(n)\n"
                "  for time in (0,) + times: action.Step(time)\n"
                "  return n.GetPos3D()\n"));
    }
};

}  // namespace

TEST_F(ActionTypesTest, SequencesOfMovesCallsAndEases) {
    run("a = CSequence([CMoveBy(1, 100, 0), CCallFunc(p, 7), CEaseExponentialIn(CMoveBy(1, 0, 1000))])\n"
        "play(a, .5, .5)\n");
    EXPECT_EQ(eval("calls, a.IsDone()"), "([(7,)], 0)");
    run("a.Step(1)");
    EXPECT_EQ(eval("n.GetPos(), calls, a.IsDone()"), "((100.0, 999.0), [(7,)], 1)");
}

TEST_F(ActionTypesTest, ArgumentsMakeTheirActions) {
    const std::pair<const char*, const char*> cases[] = {
        {"play(CMoveBy(1, 10, 20, z=5), 1)", "(10.0, 20.0, 5.0)"},
        {"play(CMoveTo(1, 0, 0), 1)", "(0.0, 0.0, 0.0)"},
        {"play(CScaleTo(.5, 2, 3), 1) and n.GetScale(1)", "(2.0, 3.0, 1.0)"},
        {"play(CRepeat(CMoveBy(1, 10, 0), 2.9), 9)", "(20.0, 0.0, 0.0)"},
        {"play(CJumpBy(1, 0, 0, 8, 1.9), .5)", "(20.0, 8.0, 0.0)"},
        {"play(CSpeed(CMoveTo(1, 0, 0), 2), .5)", "(0.0, 0.0, 0.0)"},
        {"play(CTintTo(0, 1, 2, 3), 1) and n.GetColor()", "(1, 2, 3)"},
        {"'%.3f' % play(CEaseElasticIn(CMoveBy(1, 8, 0)), .5)[0]", "'-0.125'"},
        {"play(CEaseElasticIn(CMoveTo(1, 0, 0), period=.5), 1)", "(0.0, 0.0, 0.0)"},
        {"play(CHide(1, 2, 3)) and n.IsVisible()", "0"},
        {"play(CSpawn.CreateWithTwoActions(CShow(), CRotateBy.CreateWithAngle3D(1, 0, 90, 0)), 1) and n.IsVisible()",
         "1"},
        {"n.GetRotation3D()[1]", "90.0"},
    };
    for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
}

TEST_F(ActionTypesTest, CopiesAndReversesKeepTheTypeOfTheirWrapper) {
    run("class Mine(CFadeIn): pass\n"
        "fade = Mine(1)\nback = fade.Reverse()\nfade.SetTag(4)\n"
        "move = CMoveTo(1, 0, 0)\n");
    EXPECT_EQ(eval("type(back) is Mine, back == fade, back.GetID() != fade.GetID(), fade.GetTag()"),
              "(True, False, True, 4)");
    EXPECT_EQ(eval("play(back, 1) and n.GetOpacity()"), "0");
    EXPECT_EQ(eval("type(move.Clone()) is CMoveTo, move.Reverse(), CSequence([move, CShow()]).Reverse()"),
              "(True, None, None)");
    EXPECT_EQ(eval("CSequence.CreateWithTwoActions(move, None), n.RunAction(move) is move"), "(None, True)");
}

TEST_F(ActionTypesTest, ProgressTimersMove) {
    run("timer = CProgressTimer(None)\ntimer.SetPercentage(25)\n"
        "def percent(action, *times):\n"
        "  action.StartWithTarget(timer)\n"
        "  for time in (0,) + times: action.Step(time)\n"
        "  return timer.GetPercentage()\n"
        "there = CProgressTo(1, 100)\nback = CProgressFromTo(2, 0, 100).Reverse()\n");
    EXPECT_EQ(eval("percent(there, .5), percent(back, .5), percent(there, 1), there.Reverse()"),
              "(62.5, 75.0, 100.0, None)");
    run("play(there, 1)");  // Another node has no percentage.
}

TEST_F(ActionTypesTest, StepsNeedANode) {
    run("show = CSequence([CHide(), CShow()])\nshow.Step(1)\n"
        "move = CMoveBy(1, 1, 0)\nother = CNode()\nmove.StartWithTarget(other)\ndel other\n");
    DeleteQueue::getInstance().flush();
    EXPECT_EQ(eval("move.Step(1), move.Step(1), move.IsDone()"), "(None, None, 1)");
    run("n.RunAction(show)\nn.StopAction(show)\nshow.Step(1)");
}

TEST_F(ActionTypesTest, CallbacksLetTheirObjectGo) {
    run("class Game:\n"
        "  def act(self, *arguments): p(*arguments)\n"
        "game = Game()\n"
        "method = CCallFunc(game.act, 1, 2)\n"
        "ten = CCallFunc(p, *range(12))\n"
        "other = CNode()\n"
        "hide = CCallFunc(other.SetVisible, 0)\n"
        "play(method); play(ten); play(hide)\n"
        "visible = other.IsVisible()\n"
        "del game, other\n"
        "play(method); play(hide)\n"
        "play(CCallFunc(5))\n");
    EXPECT_EQ(eval("calls, visible"), "([(1, 2), (0, 1, 2, 3, 4, 5, 6, 7, 8, 9)], 0)");
}

TEST_F(ActionTypesTest, CallbacksMayGetAnObjectFirst) {
    run("short, long = CCallFunc(p), CCallFunc(p, 1, 2)");
    for (const char* name : {"short", "long"}) {
        const PyWrapper* wrapper = PyWrapper::from(PyDict_GetItemString(names.get(), name));
        static_cast<CallFunc*>(wrapper->object)->executeWithObject(Py_None);
    }
    EXPECT_EQ(eval("calls"), "[(None,), (None, 1, 2)]");
}

TEST_F(ActionTypesTest, WrongArgumentsAreRefused) {
    // An action of nothing stays empty; what is no action at all is an error.
    for (const char* empty : {"CSequence([])", "CSequence([CShow(), None])", "CSpawn([CSpeed(None, 1)])",
                              "CEaseIn(None, 2)", "CCallFunc(None)"}) {
        testing::internal::CaptureStdout();
        EXPECT_EQ(eval(std::string(empty) + ".GetTag()"), "None") << empty;
        EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("Warning: Action getTag failed!( ")) << empty;
    }
    run("def refused(make):\n"
        "  try: make()\n"
        "  except Exception as error: return error.args[0]\n");
    const std::pair<const char*, const char*> wrong[] = {
        {"CMoveBy('x', 1, 2)", "'MoveBy'"},
        {"CEaseElasticInOut(n)", "'EaseElasticInOut'"},
        {"CSequence((CShow(), CHide()))", "'Sequence'"},
        {"CSpawn([5])", "'Spawn'"},
        {"CRepeat(CSpeed(CMoveBy(1, 2, 3), 1), 2)", "'Repeat'"},
    };
    for (const auto& [expression, text] : wrong) {
        EXPECT_EQ(eval("refused(lambda: " + std::string(expression) + ")"), text) << expression;
    }
}

TEST_F(ActionTypesTest, GridEffectsLeaveOtherNodesAsTheyAre) {
    run("waves = CWaves3D(1, 10, 10, 2, 5)");
    EXPECT_EQ(eval("waves.GetAmplitude(), play(waves, .5, .5), waves.IsDone()"), "(5.0, (0.0, 0.0, 0.0), 1)");
    EXPECT_EQ(eval("waves.Reverse().SetAmplitude(1)"), "RuntimeError") << "no waves stand behind that wrapper";
    EXPECT_EQ(eval("play(CShaky3D(1, 0, 0, 4, 1), .5)"), "(0.0, 0.0, 0.0)");
}
