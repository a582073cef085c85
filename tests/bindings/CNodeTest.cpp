#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "scene/Node.h"
#include "support/ScriptTest.h"

using namespace engine;

namespace {

class CNodeTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        run("from C_object import CNode\nn = CNode()");
    }
    static void endFrame() {
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
    }
};

}  // namespace

TEST_F(CNodeTest, AnswersAsScriptsExpect) {
    const char* const cases[][3] = {
        {"n.SetGLZ(5); n.SetPos(10, 20)", "n.GetPos3D()", "(10.0, 20.0, 0.0)"},
        {"n.SetPos(1, 2, z=3)", "n.GetPos3D()", "(1.0, 2.0, 3.0)"},
        {"n.SetScale(2)", "n.GetScale(withZ=1)", "(2.0, 2.0, 2.0)"},
        {"n.SetScale(2, 3)", "n.GetScale(1)", "(2.0, 3.0, 2.0)"},
        {"n.SetScale(1.5, scaleZ=4)", "n.GetScale(1)", "(1.5, 1.5, 4.0)"},
        {"n.SetColor(1, 2, 3); n.SetOpacity(300)", "n.GetColor() + (n.GetOpacity(),)", "(1, 2, 3, 44)"},
        {"n.SetCameraMask(3)", "n.GetCameraMask(), n.GetCameraMask(bitwise=1)", "(3, 8)"},
        {"n.SetCameraMask(3, bitwise=1)", "n.GetCameraMask(), n.GetCameraMask(1)", "(0, 3)"},
        {"n.SetCameraMask(20)", "n.GetCameraMask(), n.GetCameraMask(1)", "(9, 0)"},
        {"n.SetCameraMask(0); n.SetContentSize(10, 10)", "n.CheckIntersectWithRay(5, 5, 9, 5, 5, -9)",
         "(1, 5.0, 5.0, 3.0)"},
        {"n.SetRotationAxisAngle(0, 0, 1, 90)", "round(n.GetRotation())", "-90.0"},
        {"n.SetName('hero')", "n.GetName(), n.IsVisible(), n.GetParent()", "('hero', 1, None)"},
    };
    for (const auto& [lines, expression, answer] : cases) {
        EXPECT_TRUE(run(lines)) << lines;
        EXPECT_EQ(eval(expression), answer) << lines;
    }
}

TEST_F(CNodeTest, BuildsTrees) {
    run("a, b, c = CNode(), CNode(), CNode()\n"
        "a.SetZ(4)\n"
        "n.AddChild(a, tag=7)\n"
        "n.AddChild(b, 3, 8)\n"
        "c.SetParent(n, 3)");
    EXPECT_EQ(eval("n.GetChildren() == (b, c, a), a.GetTag(), b.GetTag(), a.GetZ()"), "(True, 7, 8, 4)");
    EXPECT_EQ(eval("n.GetChildByTag(8) is b, b.GetParent() is n, n.GetChildByTag(1)"), "(True, True, None)");
    EXPECT_EQ(eval("n.AddChild(None)"), "SystemError");
    EXPECT_EQ(eval("n.AddChild(5)"), "TypeError");
    run("n.RemoveChild(None, 1); n.ReorderChild(c, 9); n.RemoveChildByTag(8, 1)");
    EXPECT_EQ(eval("n.GetChildren() == (a, c)"), "True");
}

TEST_F(CNodeTest, ANodeLeavesWithItsLastReferenceUnlessEntrusted) {
    run("c = CNode(); n.AddChild(c); del c");
    EXPECT_EQ(eval("n.GetChildrenCount()"), "0");
    run("c = CNode(); n.AddChild(c); c.Entrust(); del c");
    endFrame();
    EXPECT_EQ(eval("n.GetChildrenCount()"), "1");
    // What the engine finds for a script stays where it is too.
    run("c = n.GetChildren()[0]; c.SetTag(5); del c");
    EXPECT_EQ(eval("n.GetChildByTag(5) is not None"), "True");
    run("c = n.GetChildByTag(5)");
    for (int life = 0; life < 2; ++life) {
        run("c.Destroy()");
        EXPECT_EQ(eval("n.GetChildrenCount()"), "0") << life;
        run("n.AddChild(c)");
    }
}

TEST_F(CNodeTest, TimersCallBackWithTheNode) {
    run("def tick(node, dt): pass\n"
        "timer = n.CreatePyCommand(tick, 1.0)");
    EXPECT_EQ(eval("timer is not None"), "True");
    EXPECT_EQ(eval("n.CreatePyCommand(5, 1.0)"), "None");
}
