#include "map/MapTest.h"

class ZoomTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        run("def zoomSmoothly(first, last, steps, between=lambda: None):\n"
            "  for i in range(1, steps + 1):\n"
            "    assert manager.DoMapScale(first + (last - first) * i / steps)\n"
            "    between()\n");
    }
};

TEST_F(ZoomTest, MovesAndScalesWhatStandsOnTheMap) {
    run("enter(); tree, late = CNode(), CNode(); tree.SetPos(100, 50); tree.SetScaleX(-1)\n"
        "m.AddChild(tree); m.AddChild(hero); manager.HandleScaleZ(1)");
    EXPECT_EQ(eval("[manager.DoMapScale(s) for s in (0.9, 0, float('nan'), 3)], manager.HandleScaleZ(0)"),
              "([0, 0, 0, 1], 1)");
    run("m.AddChild(late)");
    EXPECT_EQ(eval("tree.GetPos(), tree.GetScale(1)[:2], tree.GetZ(), late.GetScale(1)[0]"),
              "((200.0, 100.0), (-2.0, 2.0), 668, 2.0)");
    EXPECT_EQ(eval("m.GetMapSize(), hero.GetPos(), m.GetPos(), m.GetBackGroundMap().GetZ()"),
              "((1536, 768), (231.0, 231.0), (-70.0, -110.0), -1010)");
    EXPECT_EQ(eval("manager.ClientPos2ServerPos(231, 231)"), "(5, 5)");
}

TEST_F(ZoomTest, WhoLeavesTheMapLeavesTheZoomBehind) {
    run("enter(); manager.DoMapScale(3.0); m.AddChild(hero)");
    for (const char* exit : {"m.RemoveChild(hero, 0)", "hero.Destroy()", "m.RemoveAllChildrenWithCleanup(1)",
                             "manager.LeaveScene(); enter()"}) {
        EXPECT_EQ(eval("hero.GetScale()"), "(2.0, 2.0)") << "before " << exit;
        run(std::string("hero.SetPos(40, 30); ") + exit);
        EXPECT_EQ(eval("hero.GetScale(), hero.GetPos()"), "((1.0, 1.0), (40.0, 30.0))") << exit;
        frames(1);
        run("m.AddChild(hero)");
    }
}

TEST_F(ZoomTest, EverybodyIsBackInPlaceAfterManySmallSteps) {
    run("enter(); m.AddChild(hero); sleeper = put(Walker(), 20, 7); m.AddChild(sleeper); m.NotifyPosChange(sleeper)\n"
        "places = [node.GetPos() for node in hero, sleeper]\n"
        "for i in range(3): zoomSmoothly(1.5, 3.0, 120); zoomSmoothly(3.0, 1.5, 120)");
    EXPECT_EQ(eval("places == [node.GetPos() for node in hero, sleeper]"), "True");
    EXPECT_EQ(eval("[round(node.GetScale()[0], 3) for node in hero, sleeper]"), "[1.0, 1.0]");
}

TEST_F(ZoomTest, WalkersGoOn) {
    run("enter(); m.AddChild(hero); snail = put(Walker(), 5, 7); m.AddChild(snail)\n"
        "walk(12, 5); walk(7, 7, snail, 0.1)");
    // Each in a frame of its own.
    for (int i = 1; i <= 240; ++i) {
        run("manager.DoMapScale(1.5 + " + std::to_string(i % 240) + " / 160.0)");
        frames(1);
    }
    EXPECT_EQ(eval("hero.GetPos(), snail.GetPos(), heard('MoveEnd')"), "((263.0, 116.0), (158.0, 158.0), [29, 29])");
    EXPECT_EQ(eval("heard('HeroUpdatePos') == [(x, 5) for x in range(6, 13)]"), "True");
    EXPECT_EQ(eval("sum([report[2] for report in heard('HeroMoveTo')], [])"), "[7, 7, 7, 7, 7, 7, 7, 7, 7]");
}
