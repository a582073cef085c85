#include "map/MapTest.h"

#include <thread>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "map/CCKvMap.h"
#include "renderer/textures/imageLoading.h"
#include "scene/Director.h"
#include "support/GLTest.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;

static constexpr char prelude[] = R"(
import sys, types
from C_object import *
from C_map import *

events, hooks = [], {}
def listener(name):
    def hear(*arguments):
        events.append((name,) + arguments)
        hooks.pop(name, lambda: None)()
    return hear
def heard(name):
    return [e[1] if len(e) == 2 else e[1:] for e in events if e[0] == name]

class Walker(CNode): pass
for name in 'ChangeDirection MoveEnd SetOpacity WalkOnJump HeroMoveTo'.split():
    setattr(Walker, name, staticmethod(listener(name)))
map = sys.modules['map'] = types.ModuleType('map')
map.HeroUpdatePos = listener('HeroUpdatePos')
map.OnMapLoading = lambda which, zero, progress: listener('OnMapLoading')(progress)

def centre(x, y): return x * 21 + 10.5, y * 21 + 10.5
def put(node, x, y):
    node.SetPos(*centre(x, y))
    return node
def enter(name='t'):
    global m
    entered = manager.EnterScene(scene, name, hero)
    m = manager.GetCurrentMap()
    return entered
def walk(x, y, node=None, speed=1.0):
    return m.WalkToGlobalTrackEx(node or hero, centre(x, y)[0], centre(x, y)[1], speed, None, 0.0)

manager = CMapSceneManager.GetInstance()
manager.SetMapResPath(folder)
manager.SetMapImgPath(folder)
manager.SetMapScale(1.5)
manager.SetLoadAllLayers(0)
scene, hero = CScene(), put(Walker(), 5, 5)
CDisplayLinkDirector.GetInstance().RunWithScene(scene)
)";

void MapTest::SetUp() {
    struct Context : GLTest {
        using GLTest::SetUpTestSuite;
    };
    Context::SetUpTestSuite();
    ScriptTest::SetUp();
    CCKvMap::now = [] { return now; };
    Director::getInstance()->setWinSize({320, 240});
    Director::getInstance()->setNotRender(true);
    folder = tempFolder() + testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
    set("folder", PyString_FromString(folder.c_str()));
    ASSERT_TRUE(run(prelude));
    Director::getInstance()->drawScene();
    writeMap(2, 1);
}

void MapTest::TearDown() {
    PyDict_Clear(names.get());
    Director::getInstance()->reset();
    Director::getInstance()->startOver();
    Director::getInstance()->setNotRender(false);
    ScriptTest::TearDown();
}

void MapTest::write(const std::string& name, const std::string& content) {
    writeFile(folder + name, content);
}

void MapTest::writeMap(int columns, int rows) {
    static const std::string picture = plainPicture(0x008000);
    write("t.map", "t.lay t.blk t.jmp none t.shl");
    write("t.lay", tileLayer(columns, rows));
    write("t.jmp", "0\n");
    for (const char* name : {"t.blk", "t.shl"}) write(name, freeGrid(columns * 256 / 14 + 1, rows * 256 / 14 + 1));
    for (int i = 0; i < columns * rows; ++i) write(tileName(i / columns, i % columns), picture);
}

void MapTest::frames(int count, float seconds) {
    for (int i = 0; i < count; ++i) {
        Director::getInstance()->getScheduler()->update(seconds);
        performAllWaitingWork();
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
    }
}

void MapTest::framesUntil(const std::string& expression) {
    for (int i = 0; i < 30000; ++i) {
        if (eval("bool(" + expression + ")") == "True") return;
        frames(1);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ADD_FAILURE() << "Never came true: " << expression << "\nHeard: " << eval("events");
}
