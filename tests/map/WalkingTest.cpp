#include "map/MapTest.h"

using namespace std::chrono_literals;

class WalkingTest : public MapTest {
protected:
    /// Where the steps of all reports lead from that cell; None when one of them doesn't end where it says.
    std::string reportedEnd(const std::string& start) {
        run("def follow(x, y):\n"
            "  moves = [(1,-1), (-1,-1), (-1,1), (1,1), (0,-1), (-1,0), (0,1), (1,0)]\n"
            "  for endX, endY, steps in heard('HeroMoveTo'):\n"
            "    for step in steps: x, y = x + moves[step][0], y + moves[step][1]\n"
            "    if (x, y) != (endX, endY): return None\n"
            "  return x, y\n");
        return eval("follow" + start);
    }
};

TEST_F(WalkingTest, TheScriptHearsOfEveryTurnCellAndEnd) {
    run("enter()");
    EXPECT_EQ(eval("m.WalkTo(hero, 262.5, 115.5, 1.0, None, 0.0), m.GetHeroRoute()"), "(1, [(5, 5), (12, 5)])");
    frames(41);  // 147 pixels take 0.686 seconds.
    EXPECT_EQ(eval("heard('MoveEnd')"), "[]");
    frames(30);
    EXPECT_EQ(eval("heard('HeroUpdatePos') == [(x, 5) for x in range(6, 13)]"), "True");
    EXPECT_EQ(eval("heard('ChangeDirection'), heard('MoveEnd')"), "([29], [29])");
    EXPECT_EQ(eval("sum([report[2] for report in heard('HeroMoveTo')], [])"), "[7, 7, 7, 7, 7, 7, 7]");
    EXPECT_EQ(eval("hero.GetPos(), hero.GetZ(), m.GetPos()"), "((263.0, 116.0), 268, (-102.0, 0.0))");

    for (const char* target : {"12, 9", "8, 9", "8, 5"}) {
        run(std::string("walk(") + target + ")");
        frames(40);
    }
    EXPECT_EQ(eval("heard('MoveEnd')"), "[29, 21, 12, 4]");
}

TEST_F(WalkingTest, GoesRoundWalls) {
    run("enter()\nfor y in range(8): m.AddBlock(9, y)");
    EXPECT_EQ(eval("m.WalkToGlobalTrack(hero, 262.5, 115.5, 1.0, None, 0.0)"), "[(5, 5), (8, 8), (10, 8), (12, 5)]");
    frames(100);
    EXPECT_EQ(eval("[cell for cell in heard('HeroUpdatePos') if m.GetBlock(*cell)], len(heard('MoveEnd'))"), "([], 1)");
    EXPECT_EQ(reportedEnd("(5, 5)"), "(12, 5)");
    // A click on the wall leads to a free cell beside it; the view is too low for a way round a higher one.
    EXPECT_EQ(eval("walk(9, 3)[-1]"), "(10, 3)");
    run("for y in range(15): m.AddBlock(9, y)");
    EXPECT_EQ(eval("m.WalkToEx(hero, 140, 115, 1.0, None, 0.0), m.WalkToGlobalEx(hero, 140, 115, 1.0, None, 0.0)"),
              "(0, 1)");
}

TEST_F(WalkingTest, ReportsHaveNoGapHoweverWalksAreMixed) {
    run("import random\n"
        "random.seed(3)\n"
        "enter()\n"
        "for i in range(60): m.AddBlock(random.randrange(6, 37), random.randrange(19))\n"
        "def wander(): walk(random.randrange(37), random.randrange(19), speed=random.choice([.7, 1, 3, 20]))\n"
        "def stop(): m.StopWalk(hero)\n"
        "def interfere():\n"
        "  name = random.choice(['HeroUpdatePos', 'ChangeDirection', 'HeroMoveTo', 'MoveEnd'])\n"
        "  hooks[name] = random.choice([wander, stop, lambda: m.SetMoveSpeed(hero, 2)])\n");
    for (int round = 0; round < 400; ++round) {
        run(round % 2 ? "wander()" : "wander(); interfere()");
        frames(round % 50, round % 7 ? 1 / 60.0f : 0.1f);
    }
    run("hooks.clear(); stop()");
    EXPECT_EQ(reportedEnd("(5, 5)"), eval("heard('HeroUpdatePos')[-1]"));
}

TEST_F(WalkingTest, TheWayIsReportedAfterTwelvePointsSixCellsOrSixHundredSteps) {
    run("enter()");
    const std::tuple<const char*, int, const char*> cases[] = {
        {"1", 29, "[(10, 5)]"}, {"20", 3, "[(12, 5)]"}, {"0.001", 600, "[(5, 5)]"}};
    for (const auto& [speed, steps, reached] : cases) {
        SCOPED_TRACE(speed);
        run(std::string("del events[:]; m.NotifyPosChange(put(hero, 5, 5)); walk(30, 5, speed=") + speed + ")");
        frames(steps - 1);
        EXPECT_EQ(eval("heard('HeroMoveTo')"), "[]");
        frames(1);
        EXPECT_EQ(eval("[report[:2] for report in heard('HeroMoveTo')]"), reached);
    }
}

TEST_F(WalkingTest, SheltersDimAndJumpsAreTold) {
    write("t.jmp", "2\n4 10 5\n9 1 1");
    run("enter(); m.AddShelter(7, 5); m.AddShelter(8, 5); walk(12, 5)");
    frames(60);
    EXPECT_EQ(eval("heard('SetOpacity'), heard('WalkOnJump')"), "([128, 255, 255, 255], [(10, 5, 4)])");
    EXPECT_EQ(eval("m.GetAllJumps(), m.GetJump(1, 1), m.GetJump(1, 2)"), "([(1, 1, 9), (10, 5, 4)], 9, -1)");
    run("del events[:]; other = put(Walker(), 7, 5); m.AddChild(other)");
    EXPECT_EQ(eval("events"), "[('SetOpacity', 128)]");
}

TEST_F(WalkingTest, NearlyTheSameWishIsIgnoredForASecond) {
    run("enter()\ndef ask(x, **how): return m.WalkTo(hero, x, 115.5, 1.0, None, 0.0, **how)");
    EXPECT_EQ(eval("ask(200), ask(240), ask(240, force=1), ask(300)"), "(1, 0, 1, 1)");
    now += 999ms;
    EXPECT_EQ(eval("ask(300)"), "0");
    now += 1ms;
    EXPECT_EQ(eval("ask(300)"), "1");
    frames(100);
    EXPECT_EQ(eval("heard('MoveEnd')"), "[29]");
}

TEST_F(WalkingTest, AWalkEndsOnceAndOneStartedFromItsEndGoesOn) {
    run("enter(); hooks['MoveEnd'] = lambda: walk(5, 5); walk(12, 5)");
    frames(6, 1);
    EXPECT_EQ(eval("heard('MoveEnd'), hero.GetPos()"), "([29, 12], (116.0, 116.0))");

    // In a frame so long that the whole route would pass.
    run("del events[:]; hooks['HeroUpdatePos'] = lambda: m.StopWalk(hero)\n"
        "for y in range(8): m.AddBlock(9, y)\n"
        "walk(12, 5)");
    frames(3, 10);
    EXPECT_EQ(eval("heard('HeroUpdatePos'), len(heard('MoveEnd')), hero.GetPos()"), "([(8, 8)], 1, (179.0, 179.0))");

    run("del events[:]; hooks['MoveEnd'] = lambda: m.GoTo(500, 200); walk(5, 5)");
    frames(3, 10);
    EXPECT_EQ(eval("len(heard('MoveEnd')), hero.GetPos(), m.GetPos()"), "(1, (500.0, 200.0), (-340.0, -80.0))");
}

TEST_F(WalkingTest, AScriptMayTakeAnythingAwayInMidStep) {
    write("t.jmp", "1 4 7 5");
    write("u.map", "t.lay t.blk t.jmp none t.shl");
    for (const char* event : {"ChangeDirection", "SetOpacity", "HeroUpdatePos", "HeroMoveTo", "WalkOnJump"}) {
        for (const char* deed : {"m.RemoveMapHero()", "manager.LeaveScene()", "m.RemoveAllChildrenWithCleanup(1)",
                                 "manager.Destroy()", "enter('u') and m.AddChild(hero)"}) {
            SCOPED_TRACE(std::string(event) + " " + deed);
            run("manager.LeaveScene(); del events[:]; hero = put(Walker(), 5, 5); enter(); m.AddChild(hero)");
            frames(1);
            run(std::string("walk(30, 5); hooks['") + event + "'] = lambda: " + deed);
            frames(30, 0.1f);
            EXPECT_EQ(eval("hooks, heard('MoveEnd'), hero.GetPos()[0] < 300"), "({}, [], True)");
        }
    }
    EXPECT_EQ(eval("hero.GetParent() is m"), "True");
}

TEST_F(WalkingTest, EveryRemovalForgetsTheProxy) {
    run("enter()");
    for (const char* removal : {"m.RemoveChild(other, 0)", "other.Destroy()", "m.RemoveAllChildrenWithCleanup(1)",
                                "m.RemoveChild(m.GetChildren()[-1], 0)"}) {
        SCOPED_TRACE(removal);
        run(std::string("other = put(Walker(), 1, 1); m.AddChild(other); assert walk(9, 1, other)\n") + removal);
        frames(3, 1);
        EXPECT_EQ(eval("m.SetMoveSpeed(other, 1), other.GetPos(), heard('MoveEnd')"), "(0, (32.0, 32.0), [])");
    }
    EXPECT_EQ(eval("m.GetMapHero(), m.GoTo(1, 1)"), "(None, 0)");

    run("m = CMapObject(); m.SetMapHero(hero); kept = m.GetChildren(); del m");
    frames(1);
    EXPECT_TRUE(run("for node in kept: node.SetPos(3, 4); scene.AddChild(node)"));
    frames(11);
}

TEST_F(WalkingTest, NodesInsideAChildAreForgottenWhenTheyGo) {
    run("enter(); crowd = CNode(); m.AddChild(crowd); before = m.GetChildrenCount()\n"
        "people = [put(Walker(), 1, 1) for i in range(20)]\n"
        "for one in people: crowd.AddChild(one); assert walk(30, 9, one)");
    frames(11);
    EXPECT_EQ(eval("m.GetChildrenCount() - before"), "20");
    run("crowd.RemoveAllChildrenWithCleanup(1); del one, people");
    frames(11);
    EXPECT_EQ(eval("m.GetChildrenCount() - before"), "0");
}

TEST_F(WalkingTest, WhoStandsOnABlockIsToldWhyHeStays) {
    run("enter(); m.AddBlock(5, 5)");
    testing::internal::CaptureStdout();
    EXPECT_EQ(eval("walk(12, 5), walk(13, 5)"), "([], [])");
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("the cell (5, 5)"));
    run("m.NotifyPosChange(put(hero, 5, 6))");
    EXPECT_EQ(eval("walk(12, 6)"), "[(5, 6), (12, 6)]");
}

TEST_F(WalkingTest, AWishInEveryFrameDoesntHoldUp) {
    run("enter()");
    for (int i = 0; i < 44; ++i) {
        run("walk(12, 5)");
        frames(1);
    }
    EXPECT_EQ(eval("hero.GetPos()"), "(263.0, 116.0)");
}

TEST_F(WalkingTest, SpeedsMustBePositiveAndCanChangeOnTheWay) {
    run("enter()");
    EXPECT_EQ(eval("[walk(12, 5, speed=s) for s in (0, -1, float('inf'), float('nan'))]"), "[[], [], [], []]");
    run("walk(12, 5, speed=0.01)");
    frames(2);
    EXPECT_EQ(eval("m.SetMoveSpeed(hero, 0), m.SetMoveSpeed(hero, 7), m.SetMoveSpeed(hero)"), "(1, 1, -1)");
    frames(8);
    EXPECT_EQ(eval("heard('MoveEnd'), hero.GetPos()"), "([29], (263.0, 116.0))");
}

TEST_F(WalkingTest, ARangeStopsShortAndAFollowerArrivesWithItsLeader) {
    run("enter(); pet = put(Walker(), 14, 5); m.AddChild(pet)");
    EXPECT_EQ(eval("m.WalkToTrackEx(hero, 262.5, 115.5, 1.0, pet, 63.0)"), "[(5, 5), (9, 5)]") << "it has no proxy";
    EXPECT_EQ(eval("m.WalkToTrackEx(hero, 150, 115.5, 1.0, None, 63.0)"), "[]");

    run("walk(25, 5)");
    EXPECT_EQ(eval("m.WalkToTrack(pet, 115, 115, 1.0, hero, 30.0)"), "[(14, 5), (22, 5)]");
    frames(60);
    EXPECT_EQ(eval("pet.GetPos()"), "(305.0, 116.0)") << "it waits";
    framesUntil("heard('MoveEnd')");
    frames(1);
    EXPECT_EQ(eval("len(heard('MoveEnd')), pet.GetPos()"), "(2, (473.0, 116.0))");
    EXPECT_EQ(eval("m.WalkToTrack(pet, 525, 115, 1.0, hero, 70.0)"), "[]") << "it is there";
}

TEST_F(WalkingTest, AFollowerSharesTheRestOfARouteThatWasHardToFind) {
    run("enter(); manager.SetRouteTimeout(5); pet = put(Walker(), 5, 8)\n"
        "for y in range(8): m.AddBlock(9, y)\n"
        "walk(12, 5)");
    framesUntil("(9, 8) in heard('HeroUpdatePos')");
    EXPECT_EQ(eval("m.WalkToTrackEx(pet, 262.5, 115.5, 1.0, hero, 0.0)"), "[(5, 8), (9, 8), (10, 8), (12, 5)]");
    frames(100);
    EXPECT_EQ(eval("hero.GetPos(), pet.GetPos()"), "((263.0, 116.0), (263.0, 120.0))") << "beside the leader";
    run("manager.SetRouteTimeout(5000)");
}
