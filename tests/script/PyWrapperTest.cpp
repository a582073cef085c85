#include "script/PyWrapper.h"

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/RefPtr.h"
#include "script/ScriptType.h"
#include "support/ScriptTest.h"

using namespace engine;

namespace {

struct Thing : Ref {
    ~Thing() override { ++gone; }
    float size = 0;
    static inline int gone = 0;
    static inline int destroyed = 0;
};

constexpr ScriptMethod thingMethods[] = {
    method<"Thing", "setSize", [](Thing& thing, float size) { thing.size = size; }>("SetSize(size)"),
    method<"Thing", "getSize", [](Thing& thing) { return thing.size; }>("GetSize"),
};
ScriptType thingType{
    .name = "CThing",
    .wraps = &scriptTypeOf<Thing>,
    .methods = thingMethods,
    .creator = creator<[] { return static_cast<Thing*>((new Thing)->autorelease()); }>(),
};

void endFrame() {
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
}

class PyWrapperTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        ASSERT_TRUE(cRef.prepare() && thingType.prepare());
        Thing::gone = Thing::destroyed = 0;
        destroyStep = std::exchange(destroyScriptObject, [](Ref&) { ++Thing::destroyed; });
        Py_INCREF(thingType.python);
        set("CThing", reinterpret_cast<PyObject*>(thingType.python));
    }
    void TearDown() override {
        ScriptTest::TearDown();
        endFrame();
        destroyScriptObject = destroyStep;
    }

    void (*destroyStep)(Ref&) = nullptr;
};

}  // namespace

TEST_F(PyWrapperTest, ObjectOfAScriptDiesWithItsWrapper) {
    ASSERT_TRUE(run("thing = CThing(); thing.SetSize(2)"));
    endFrame();
    EXPECT_EQ(eval("thing.GetSize()"), "2.0");
    run("del thing");
    EXPECT_EQ(Thing::destroyed, 1);
    endFrame();
    EXPECT_EQ(Thing::gone, 1);
}

TEST_F(PyWrapperTest, ObjectOutlivesItsWrapper) {
    const auto thing = RefPtr<Thing>::adopt(new Thing);
    set("thing", wrapRef(thing.get()));
    run("del thing");
    EXPECT_EQ(Thing::destroyed, 0) << "wrappers that the engine makes are entrusted";
    EXPECT_EQ(thing->getPythonObject(), nullptr);
    set("thing", wrapRef(thing.get()));
    EXPECT_EQ(eval("thing.GetSize()"), "0.0");
}

TEST_F(PyWrapperTest, WrapperOutlivesItsObject) {
    auto* thing = new Thing;
    set("thing", wrapRef(thing));
    delete thing;
    EXPECT_EQ(eval("thing.SetSize('no float')"), "None") << "the arguments aren't looked at";
    EXPECT_EQ(eval("thing.GetID(), thing.GetResState(), thing.Destroy()"), "(0, 0, None)");
    EXPECT_TRUE(run("del thing"));
}

TEST_F(PyWrapperTest, ObjectDiesWhileItsWrapperIsDying) {
    static Thing* thing;
    thing = new Thing;
    destroyScriptObject = [](Ref&) { delete thing; };
    set("thing", wrapRef(thing, &thingType, false));
    EXPECT_TRUE(run("del thing"));
    EXPECT_EQ(Thing::gone, 1);
}

TEST_F(PyWrapperTest, ScriptsThatMeetADyingWrappersObjectGetANewWrapper) {
    static PyObject* seen;
    destroyScriptObject = [](Ref& object) { seen = wrapRef(&object, &thingType); };
    const auto thing = RefPtr<Thing>::adopt(new Thing);
    set("thing", wrapRef(thing.get(), &thingType, false));
    run("del thing");
    EXPECT_EQ(thing->getPythonObject(), seen);
    set("thing", seen);
    EXPECT_EQ(eval("thing.GetSize()"), "0.0");
}

TEST_F(PyWrapperTest, SeveralWrappersOfOneObjectDieInAnyOrder) {
    // Each line: the order in which three wrappers and the object (3) go.
    const int orders[][4] = {{0, 1, 2, 3}, {2, 1, 0, 3}, {1, 3, 0, 2}, {3, 2, 0, 1}, {1, 0, 3, 2}};
    for (const auto& order : orders) {
        auto* thing = new Thing;
        PyOwned wrappers[3];
        for (PyOwned& wrapper : wrappers) {
            wrapper = PyOwned(NewWrapperObject(thingType.python, true));
            reinterpret_cast<PyWrapper*>(wrapper.get())->link(thing);
        }
        EXPECT_EQ(thing->getPythonObject(), wrappers[2].get()) << "the object names the newest";
        for (const int index : order) {
            if (index == 3) {
                delete thing;
            } else {
                wrappers[index] = {};
            }
        }
    }
    EXPECT_EQ(Thing::gone, 5);
}

TEST_F(PyWrapperTest, EqualWhenTheyStandForTheSameObject) {
    const auto thing = RefPtr<Thing>::adopt(new Thing);
    set("thing", wrapRef(thing.get()));
    ASSERT_TRUE(cRef.prepare());
    PyOwned other(NewWrapperObject(cRef.python, true));
    reinterpret_cast<PyWrapper*>(other.get())->link(thing);
    set("other", other.take());
    EXPECT_EQ(eval("thing == other, hash(thing) == hash(other), thing == CThing(), thing == 5, thing != None"),
              "(True, True, False, False, True)");
}

TEST_F(PyWrapperTest, SecondInitialisationLetsTheFirstObjectGo) {
    run("thing = CThing(); thing.SetSize(1); thing.__init__()");
    endFrame();
    EXPECT_EQ(Thing::gone, 1);
    EXPECT_EQ(eval("thing.GetSize()"), "0.0");
}

TEST_F(PyWrapperTest, ScriptsDeriveFromWrapperTypes) {
    run("class Big(CThing):\n"
        "  def __init__(self, size):\n"
        "    CThing.__init__(self)\n"
        "    self.SetSize(size)\n"
        "    self.me = 'big'\n"
        "big = Big(7)");
    EXPECT_EQ(eval("big.GetSize(), big.me, big.GetID() > 0"), "(7.0, 'big', True)");
    EXPECT_EQ(eval("big.__dict__"), "{'me': 'big'}");
    run("big.Entrust(); del big");
    EXPECT_EQ(Thing::destroyed, 0);
}

TEST_F(PyWrapperTest, DyingKeepsTheErrorOnItsWay) {
    // The wrapper goes while the exception leaves its function, and its end runs a script that fails, too.
    destroyScriptObject = [](Ref&) { PyRun_SimpleString("x = 1 / 0"); };
    run("def f():\n  thing = CThing()\n  raise KeyError(1)\n");
    run("import sys\ntry:\n  f()\nexcept KeyError:\n  sys.exc_clear()\n  caught = True");
    EXPECT_EQ(eval("caught"), "True");
}

TEST_F(PyWrapperTest, CirclesEndWithTheScripts) {
    run("a, b = CThing(), CThing()\na.other, b.other, a.me = b, a, [a]\ndel a, b");
    endFrame();
    EXPECT_EQ(Thing::gone, 0) << "nodes may live by such a circle";
    PyWrapper::clearAllAttributes();
    endFrame();
    EXPECT_EQ(Thing::gone, 2);
}
