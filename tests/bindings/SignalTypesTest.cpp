#include <gmock/gmock.h>

#include "support/ScriptTest.h"

using testing::HasSubstr;

namespace {

class SignalTypesTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        ASSERT_TRUE(
            run("from C_object import CNode\n"
                "from C_publicEx import *\n"
                "n = CNode()\n"
                "calls = []\n"
                "def p(*arguments): calls.append(arguments)\n"
                // What the node is like once the signal has sent this value.
                "def send(value, *updaters):\n"
                "  signal = CActionCubic([0, 1], [value, 0], [0, 0], [0, 0], [0, 0], 1)\n"
                "  for updater in updaters: signal.connect(updater)\n"
                "  signal.StartWithTarget(n)\n"
                "  signal.Step(0)\n"
                "  return n\n"));
    }
};

}  // namespace

TEST_F(SignalTypesTest, UpdatersSetTheirProperties) {
    const std::pair<const char*, const char*> cases[] = {
        {"send(.5, CUpdateX(10, 20), CUpdateY(0, 8)).GetPos()", "(15.0, 4.0)"},
        {"send(2, CUpdateXY((0, 1), [10, 2])).GetPos()", "(20.0, 3.0)"},
        {"send(.5, CUpdateScaleX(1, 2), CUpdateScaleY(1, 3)).GetScale()", "(1.5, 2.0)"},
        {"send(.5, CUpdateSkewX(0, 2), CUpdateSkewY(0, 6)) and (n.GetSkewX(), n.GetSkewY())", "(1.0, 3.0)"},
        {"send(1, CUpdateColor((0, 0, 0), (256, -1, 255.9))).GetColor()", "(0, 255, 255)"},
        {"send(.5, CUpdateOpacity(0, 255)).GetOpacity()", "127"},
        {"send(.55, CUpdateZOrder(0, 10)).GetZ()", "5"},
        {"send(0, CUpdateVisible([])).IsVisible()", "0"},
        {"send(0, CUpdateVisible(7)).IsVisible()", "1"},
        {"send(0, CUpdateRotate(-30, 0)).GetRotation()", "330.0"},
        {"send(0, CUpdateRotate(720, 0)).GetRotation()", "360.0"},
        {"send(1, CUpdateRotate(0, -1e30)).GetRotation() <= 360", "True"},
        {"send(.5, CUpdateCallFunc(p), CUpdateCallFunc(p)) and calls == [(n, .5), (n, .5)]", "True"},
    };
    for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
}

TEST_F(SignalTypesTest, CubicsFollowTheirPieces) {
    run("def curve(*arguments):\n"
        "  signal = CActionCubic(*arguments)\n"
        "  signal.connect(CUpdateCallFunc(lambda node, value: calls.append(value)))\n"
        "  signal.StartWithTarget(n)\n"
        "  for time in range(5): signal.Step(.25)\n"
        "  del calls[:-5]\n"
        "  return calls\n"
        "none = ()\n");
    // The second piece begins where the first ends; a value stands only between the first key and the last.
    EXPECT_EQ(eval("curve([0, .5, 1], [0, 7, 9], [4, 0, 9], [0, 8, 9], [16, 0, 9], 1)"), "[0.0, 1.25, 7.0, 7.5, 9.0]");
    EXPECT_EQ(eval("curve([.25, .5], [1, 0], [0, 0], [0, 0], [0, 0], 1)"), "[0.0, 1.0, 1.0, 0.0, 0.0]");
    EXPECT_EQ(eval("curve(none, none, none, none, none, 1)"), "[0.0, 0.25, 0.5, 0.75, 1.0]");
    EXPECT_EQ(eval("curve([0], [5], [5], [5], [5], 1)"), "[0.0, 0.0, 0.0, 0.0, 0.0]");
}

TEST_F(SignalTypesTest, ACallSendsOnce) {
    run("call = CActionCall()\ncall.connect(CUpdateCallFunc(p))\ncall.Step(0)\n"
        "call.StartWithTarget(n)\ncall.Step(0)\n");
    EXPECT_EQ(eval("calls == [(n, 1)], call.IsDone(), call.Clone(), call.Reverse()"), "(True, 1, None, None)");
}

TEST_F(SignalTypesTest, WrongArgumentsAreRefused) {
    run("call = CActionCall()\ncubic = CActionCubic((), (), (), (), (), 1)\n");
    const std::pair<const char*, const char*> cases[] = {
        {"CUpdateColor((1, 2), (1, 2, 3))", "TypeError"},
        {"CUpdateXY((1, 2), [1])", "TypeError"},
        {"CActionCubic((0, 1), (0, 1), (0, 1), (0,), (0, 1), 1)", "TypeError"},
        {"CUpdateColor(5, 5)", "Exception"},
        {"CUpdateX('a', 'b')", "Exception"},
        {"call.connect(5)", "TypeError"},
        {"call.connect(n)", "SystemError"},
        {"call.connect(CUpdateCallFunc(5))", "SystemError"},
        {"CActionCall.__new__(CActionCall).connect(CUpdateX(0, 1))", "SystemError"},
        {"call.connect()", "Exception"},
        {"cubic.connect()", "None"},
    };
    for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
}
