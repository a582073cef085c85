#include "support/ScriptTest.h"

namespace {

class CMathTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        run("from C_math import *\n"
            "from C_object import CNode\n"
            "def near(a, b): return all(abs(x - y) < 1e-5 for x, y in zip(a, b)) and len(a) == len(b)\n"
            "identity = (1.0, 0.0, 0.0, 0.0, 0.0, 1.0, 0.0, 0.0, 0.0, 0.0, 1.0, 0.0, 0.0, 0.0, 0.0, 1.0)\n"
            "m = CMatrix()\n"
            "parent, child, other = CNode(), CNode(), CNode()\n"
            "parent.AddChild(child); parent.SetPos(100, 50); child.SetPos(3, 4, 5); child.SetScale(2, 2, 2)\n"
            "low, left, right = (0, -1, 0), (-1, 1, 0), (1, 1, 0)");
    }
};

}  // namespace

TEST_F(CMathTest, MatricesHoldColumns) {
    EXPECT_EQ(eval("m.GetValue() == identity"), "True");
    run("m.SetValue(range(16))");
    EXPECT_EQ(eval("m.GetValue() == tuple(range(16))"), "True");
    EXPECT_EQ(eval("m.TransformPoint(0, 0, 0), m.TransformVector(1, 0, 0)"), "((12.0, 13.0, 14.0), (0.0, 1.0, 2.0))");
    EXPECT_EQ(eval("m.GetInversed() == m.GetValue()"), "True") << "it has no inverse";
    run("n = CMatrix(); n.SetValue((2, 0, 0, 0, 0, 3, 0, 0, 0, 0, 4, 0, 5, 6, 7, 1))");
    EXPECT_EQ(eval("m.Multiply(n)[:4], n.GetInversed()[12:15]"), "((0.0, 2.0, 4.0, 6.0), (-2.5, -2.0, -1.75))");
    EXPECT_EQ(eval("n.Decompose()"), "((5.0, 6.0, 7.0), (0.0, 0.0, 0.0, 1.0), (2.0, 3.0, 4.0))");
    for (const char* wrong : {"m.SetValue(range(15))", "m.SetValue(5)", "m.Multiply(parent)", "m.Multiply(3)"}) {
        EXPECT_EQ(eval(wrong), "TypeError") << wrong;
    }
    EXPECT_EQ(eval("m.Multiply(None)"), "SystemError");
}

TEST_F(CMathTest, AListIsReadAsItWasGiven) {
    run("class Meddler(object):\n"
        "  def __float__(self):\n"
        "    numbers[1] = 7\n"
        "    del numbers[:]\n"
        "    return 0.0\n"
        "numbers = [Meddler()] + range(1, 16)\n"
        "m.SetValue(numbers)");
    EXPECT_EQ(eval("m.GetValue() == tuple(range(16))"), "True");
}

TEST_F(CMathTest, NodesTellAndTakeTheirTransforms) {
    EXPECT_EQ(eval("GetNodeToWorldTransform(child)[12:15], GetNodeToParentTransform(child)[12:15]"),
              "((103.0, 54.0, 5.0), (3.0, 4.0, 5.0))");
    EXPECT_EQ(eval("Vec3ConvertToNodeSpace(child, (4, 2, 0)), Vec3ConvertToWorldSpace(child, (4, 2, 0))"),
              "((2.0, 1.0, 0.0), (8.0, 4.0, 0.0))");
    EXPECT_EQ(eval("GetNodeWorldRightVec(child), GetNodeWorldUpVec(child), GetNodeWorldForwardVec(child)[2]"),
              "((2.0, 0.0, 0.0), (0.0, 2.0, 0.0), -2.0)");
    EXPECT_EQ(eval("[near(a, b) for a, b in zip(ConvertNodeToOtherNodeTransform(child, child), "
                   "((0, 0, 0), (0, 0, 0, 1), (1, 1, 1)))]"),
              "[True, True, True]");
    EXPECT_EQ(eval("ConvertNodeToOtherNodeTransform(child, parent)[0]"), "(3.0, 4.0, 5.0)");
    run("m.SetValue(GetNodeToParentTransform(child)); SetNodeToParentTransform(other, m)\n"
        "SetNodeRotationQuat(parent, 0, 0, 1, 0)");
    EXPECT_EQ(eval("other.GetPos3D(), other.GetScale(), GetNodeRotationQuat(parent)"),
              "((3.0, 4.0, 5.0), (2.0, 2.0), (0.0, 0.0, 1.0, 0.0))");
    EXPECT_EQ(eval("SetNodeToParentTransform(other, None)"), "SystemError");
    EXPECT_EQ(eval("SetNodeToParentTransform(other, other)"), "TypeError");
    // Without a node.
    EXPECT_EQ(
        eval("GetNodeWorldForwardVec(None), GetNodeRotationQuat(None), GetNodeToWorldTransform(None) == identity"),
        "((0.0, 0.0, 1.0), (0.0, 0.0, 0.0, 1.0), True)");
    EXPECT_EQ(eval("ConvertNodeToOtherNodeTransform(None, child)"),
              "((0.0, 0.0, 0.0), (0.0, 0.0, 0.0, 1.0), (1.0, 1.0, 1.0))");
}

TEST_F(CMathTest, RaysHitWhatLiesBetweenTheirEnds) {
    EXPECT_EQ(eval("Vec3Cross((1, 0, 0), (0, 1, 0)), Vec3Dot((1, 2, 3), (4, 5, 6)), Vec3Normalize(0, 3, 4)[1] > 0.59"),
              "((0.0, 0.0, 1.0), 32.0, True)");
    for (const std::string name : {"IntersectRayWithTriangle", "IntersectRayWithTriangleD"}) {
        const auto hit = [&](const std::string& rest) { return eval(name + "((0, 0, 10), " + rest + ")"); };
        EXPECT_EQ(hit("(0, 0, -10), low, left, right, None, 0"), "(0.0, 0.0, 0.0)") << name;
        EXPECT_EQ(hit("(0, 0, 5), low, left, right"), "None") << name;
        EXPECT_EQ(hit("(0, 0, -10), low, left, right, node=parent"), "None") << name;
        EXPECT_EQ(hit("(0, 0, -10), (0, 0, 0), (0, 0, 0), (0, 0, 0)"), "None") << name;
        EXPECT_EQ(hit("(0, 0), low, left, right"), "TypeError") << name;
        EXPECT_EQ(hit("(0, 0, -10), low, left, right, 7"), "TypeError") << name;
    }
    EXPECT_EQ(eval("IntersectRayWithAABB((0, 0, 10), (0, 0, -10), (-1, -1, -1, 1, 1, 1))"), "(0.0, 0.0, 1.0)");
    EXPECT_EQ(eval("IntersectRayWithAABB((0, 0, 10), (0, 0, 5), (-1, -1, -1, 1, 1, 1))"), "None");
}
