#include "map/MapTest.h"

#include <filesystem>

#include "map/ARManager.h"
#include "scene/Director.h"
#include "support/damage.h"
#include "support/files.h"

using namespace engine;
using namespace std::chrono_literals;

class LoadingTest : public MapTest {
protected:
    void enterAndLoad() {
        run("del events[:]; assert enter()");
        framesUntil("1.0 in heard('OnMapLoading')");
    }
    /// The places of the tiles that are attached, as "RRCC".
    std::string attached() {
        return eval(
            "' '.join('%02d%02d' % (r, c) for r in range(9) for c in range(9) "
            "if 'status=2' in m.GetLayerStatusByName('m%02d%02d.png' % (r, c)))");
    }
};

TEST_F(LoadingTest, EachTileOfTheFirstViewIsReportedOnce) {
    writeMap(6, 6);
    enterAndLoad();
    EXPECT_EQ(eval("[round(part * 6) for part in heard('OnMapLoading')] == range(1, 7)"), "True");
    EXPECT_EQ(eval("m.GetMapSize(), m.GetBgMapSize(), m.GetLayerNameByPos(19, 0), m.GetLayerNameByPos(-1, 0)"),
              "((2304, 2304), (0, 0), 'm0501.png', '')");
    run("m.SetPos(-1900, -1900)");
    frames(12);
    EXPECT_EQ(eval("len(heard('OnMapLoading')), enter()"), "(6, 1)");

    // Once more, with all pictures in the cache.
    run("manager.LeaveScene(); del events[:]; enter()");
    frames(1);
    EXPECT_EQ(eval("[round(part * 6) for part in heard('OnMapLoading')] == range(1, 7)"), "True");
}

TEST_F(LoadingTest, TilesComeAndGoWithTheView) {
    writeMap(6, 6);
    enterAndLoad();
    // The view lies inside one tile: that and the ring round it are kept.
    run("m.SetPos(-800, -800)");
    frames(1);
    EXPECT_EQ(attached(), "'0201 0202 0203 0301 0302 0303 0401 0402 0403'");
    EXPECT_EQ(eval("m.GetRenderLayerCount(), m.GetTextureByLayerName('m0500.png')"), "(1, 0)");
    // Less than 200 pixels of two columns are in view.
    run("m.SetPos(-1000, -800)");
    frames(1);
    EXPECT_EQ(attached(), "'0202 0203 0302 0303 0402 0403'");

    run("manager.SetLoadAllLayers(1)");
    frames(11);
    EXPECT_EQ(eval("m.GetVisibleLayerCount()"), "36");
}

TEST_F(LoadingTest, ASmallerSceneScaleShowsMoreTiles) {
    writeMap(6, 6);
    enterAndLoad();
    run("manager.LeaveScene(); manager.SetSceneScale(0.25); manager.SetSceneScale(3)");
    enterAndLoad();
    frames(1);
    EXPECT_EQ(eval("m.GetRenderLayerCount()"), "12");
    run("manager.LeaveScene(); manager.SetSceneScale(1)");
}

TEST_F(LoadingTest, AMissingTileEndsTheLoadAfterEightSeconds) {
    std::filesystem::remove(folder + "m0001.png");
    run("enter()");
    framesUntil("heard('OnMapLoading')");
    now += 7999ms;
    frames(20);
    EXPECT_EQ(eval("heard('OnMapLoading')"), "[0.5]");
    now += 1ms;
    frames(20);
    EXPECT_EQ(eval("heard('OnMapLoading')"), "[0.5, 1.0]");
    EXPECT_EQ(eval("m.GetLayerStatusByPos(20, 0), m.GetLayerStatusByName('x')"),
              "('img=m0001.png, target=(nil), status=1, parent=-1\\n', 'can not find layer')");
}

TEST_F(LoadingTest, TheBackgroundMovesSlowerAndMayShareItsNames) {
    write("t.map", "t.lay t.blk t.jmp none t.shl\r\n\r\nt.lay ignored");
    enterAndLoad();
    EXPECT_EQ(eval("heard('OnMapLoading')"), "[0.5, 1.0]");
    run("m.SetPos(-200, -100); back = m.GetBackGroundMap()");
    EXPECT_EQ(eval("back.GetPos(), back.GetChildrenCount(), m.GetFrontGroundMap().GetChildrenCount()"),
              "((180.0, 90.0), 2, 2)");
}

TEST_F(LoadingTest, DamagedMapsAreRefused) {
    const std::pair<const char*, std::string> cases[] = {
        {"t.map", "t.lay t.blk t.jmp none"},
        {"t.map", " t.lay t.blk t.jmp none t.shl"},
        {"t.map", "t.lay\tt.blk t.jmp none t.shl t.lay"},
        {"t.map", "t.lay t.blk t.jmp none t.shl missing.lay"},
        {"t.blk", freeGrid(37, 19).substr(0, 700)},
        {"t.shl", "ab"},
        {"t.jmp", ""},
        {"t.lay", "512 256 128 128 0 m-100.png"},
    };
    for (const auto& [file, content] : cases) {
        write(file, content);
        EXPECT_EQ(eval("enter(), m"), "(0, None)") << content;
        writeMap(2, 1);
    }
    EXPECT_EQ(eval("manager.EnterScene(scene, '', hero), manager.EnterScene(None, 't', hero), enter()"), "(0, 0, 1)");
}

TEST_F(LoadingTest, AMapThatWasLeftTakesEveryCallAndLeavesTheNextAlone) {
    enterAndLoad();
    run("old = m; walk(12, 5); manager.LeaveScene()");
    EXPECT_EQ(eval("old.GetTextureByLayerName('m0000.png'), old.GetVisibleLayerCount()"), "(0, 0)");
    run("enter()");
    EXPECT_TRUE(
        run("for idle in old, CMapObject():\n"
            "  scene.AddChild(idle); idle.SetMapHero(hero)\n"
            "  idle.GoTo(1e30, float('nan')); idle.SetPos(-9, 0); idle.WalkTo(hero, 50, 50, 1, hero, 9)\n"
            "  idle.AddBlock(1, 1); idle.GetLayerStatusByPos(1, 1); idle.StopWalk(hero)\n"
            "del events[:]"));
    framesUntil("1.0 in heard('OnMapLoading')");
    run("del old, idle");
    frames(20);
    EXPECT_EQ(eval("events, m.GetTextureByLayerName('m0000.png') > 0"),
              "([('OnMapLoading', 0.5), ('OnMapLoading', 1.0)], True)");
}

TEST_F(LoadingTest, AScriptMayLeaveOrJumpWhenItHearsOfTheLoad) {
    enterAndLoad();
    run("manager.LeaveScene(); del events[:]; hooks['OnMapLoading'] = manager.LeaveScene; enter(); del m");
    frames(3);
    EXPECT_EQ(eval("heard('OnMapLoading')"), "[0.5]");
    run("del events[:]; hooks['OnMapLoading'] = lambda: m.GoTo(200, 100); enter()");
    frames(3);
    EXPECT_EQ(eval("heard('OnMapLoading')"), "[0.5, 0.5, 1.0]");
}

TEST_F(LoadingTest, ARestartForgetsTheMapAndTheModuleButNotTheSettings) {
    enterAndLoad();
    Director::getInstance()->reset();
    Director::getInstance()->startOver();
    run("sys.modules['map'] = types.ModuleType('map')\n"
        "sys.modules['map'].OnMapLoading = lambda *arguments: events.append(('anew', arguments[2]))\n"
        "scene = CScene(); CDisplayLinkDirector.GetInstance().RunWithScene(scene)");
    Director::getInstance()->setNotRender(true);
    Director::getInstance()->drawScene();
    EXPECT_EQ(eval("manager.GetCurrentMap(), enter()"), "(None, 1)");
    framesUntil("heard('anew') == [0.5, 1.0]");
}

TEST_F(LoadingTest, WrongArgumentsGetTheirAnswers) {
    run("enter(); bare = CMapSceneManager()");
    const std::pair<const char*, const char*> cases[] = {
        {"m.AddBlock('a', 1), m.SetCanVisit(), m.WalkToTrack(hero), m.WalkTo(hero)", "(None, None, None, False)"},
        {"m.WalkTo(manager, 1, 1, 1, None, 0), m.WalkToTrack(None, 1, 1, 1, None, 0)", "(False, None)"},
        {"m.GetBlock('a', 1)", "TypeError"},
        {"m.SetMapHero(manager)", "TypeError"},
        {"m.SetMapHero(None), m.GetMapHero() is hero", "(None, True)"},
        {"manager.EnterScene(scene, 'u', 5), manager.ClientPos2ServerPos(1), manager.DoMapScale()", "(None, None, 0)"},
        {"manager.SetMapUnit(0), manager.SetMapScale(-1), manager.ServerPos2ClientPos(0, -1)",
         "(None, None, (10, -31))"},
        {"bare.LeaveScene(), bare.GetMapUnit(), bare.GetRouteTimeout()", "(None, None, 5000)"},
        {"[m.SetMapCameraMask(n) or m.GetMapCameraMask() for n in (3, 12, 32)]", "[3, 9, 0]"},
        {"manager.TestVBO(), manager.SetLogRank(), manager.CMC()", "(None, None, 0)"},
    };
    for (const auto& [expression, answer] : cases) EXPECT_EQ(eval(expression), answer) << expression;
}

using ARManagerTest = ScriptTest;

TEST_F(ARManagerTest, HoldsItsAnchorsButNotItsDelegate) {
    const auto anchor = RefPtr<ARManager::Anchor>::adopt(new ARManager::Anchor);
    {
        ARManager manager;
        run("class Delegate(object): pass\ndelegate = Delegate()");
        manager.setDelegate(PyDict_GetItemString(names.get(), "delegate"));
        EXPECT_NE(manager.getDelegate(), nullptr);
        run("del delegate");
        EXPECT_EQ(manager.getDelegate(), nullptr);
        manager.addAnchor(1, anchor);
        manager.addAnchor(2, anchor);
        EXPECT_EQ(manager.takeAnchor(1), anchor);
        EXPECT_EQ(manager.getAnchor(1), nullptr);
        EXPECT_EQ(anchor->getReferenceCount(), 2u);
    }
    EXPECT_EQ(anchor->getReferenceCount(), 1u);
}

TEST_F(LoadingTest, AMapWithAnyBytesInOneOfItsFilesIsEnteredOrRefused) {
    writeMap(2, 2);
    for (const char* name : {"t.map", "t.lay"}) {
        const std::string intact = readFile(folder + name);
        damage(intact, [&](const std::string& bytes) {
            write(name, bytes);
            const bool entered = eval("enter()") == "1";
            frames(2);
            run("manager.LeaveScene(); del events[:]");
            return entered;
        });
        write(name, intact);
    }
}
