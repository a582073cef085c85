#include "bindings/base/PythonEngine.h"

#include "base/RefPtr.h"
#include "scene/Node.h"
#include "scene/events/EventTouch.h"
#include "scene/events/MotionSample.h"
#include "scene/events/Touch.h"
#include "script/ScriptType.h"
#include "support/ScriptTest.h"

using namespace engine;
using Type = ScriptEvent::Type;

namespace {

/// A node whose wrapper, `node`, is made from the test's lines.
class PythonEngineTest : public ScriptTest {
protected:
    /// The class may define any of the handlers; `seen` collects what they get.
    void define(const std::string& handlers) {
        static ScriptType type{.name = "Scripted", .creator = creator<[] { return Node::create(); }>()};
        ASSERT_TRUE(type.prepare());
        set("Scripted", PyOwned::share(reinterpret_cast<PyObject*>(type.python)).take());
        ASSERT_TRUE(run("seen = []\nclass Button(Scripted):\n  size = 5\n" + handlers + "node = Button()"));
        node = static_cast<Node*>(PyWrapper::from(PyDict_GetItemString(names.get(), "node"))->object);
    }
    void TearDown() override {
        node = nullptr;
        ScriptTest::TearDown();
    }

    PythonEngine& engine = *PythonEngine::getInstance();
    RefPtr<Node> node;
};

}  // namespace

TEST_F(PythonEngineTest, TouchesReachTheNodesOwnMethods) {
    define(
        "  def OnTouchBegan(self, touch, event): seen.append((touch, event)); return len(seen) == 2\n"
        "  def OnTouchMoved(self, touch, event): seen.append(touch is seen[0][0]); return 0\n"
        "  def OnTouchesEnded(self, touches, event): seen.append(len(touches))\n");
    const auto touch = RefPtr<Touch>::adopt(new Touch);
    {
        EventTouch event(EventTouch::EventCode::BEGAN, {touch});
        EXPECT_FALSE(node->onTouchBegan(touch, &event));
        EXPECT_TRUE(node->onTouchBegan(touch, &event));
        node->onTouchMoved(touch, &event);
        node->onTouchesEnded({touch, touch}, &event);
        node->onTouchCancelled(touch, &event);
        EXPECT_EQ(eval("seen[0] == seen[1], seen[2:]"), "(True, [True, 2])");
    }
    EXPECT_EQ(eval("seen[0][1].GetID()"), "0") << "a script may keep an event that is gone";
    run("del node");
    EXPECT_FALSE(node->onTouchBegan(touch, nullptr)) << "nobody is left who could claim it";
}

TEST_F(PythonEngineTest, OtherEventsCallTheirHandlers) {
    define(
        "  def OnNodeEnter(self): seen.append('enter')\n"
        "  def OnMenuClicked(self, tag): return tag\n"
        "  def OnKeypad(self, key): return key + 1\n"
        "  def OnAcceleration(self, *values): seen.append(values); return 9\n");
    node->setTag(77);
    Acceleration sample;
    sample.x = 0.5;
    const std::pair<ScriptEvent, int> cases[] = {
        {{.type = Type::NODE, .node = node}, 1},
        {{.type = Type::NODE, .node = node, .code = ScriptEvent::EXIT}, 1},
        {{.type = Type::NODE}, 0},
        {{.type = Type::MENU, .node = node}, 77},
        {{.type = Type::KEYPAD, .node = node, .code = 7}, 8},
        {{.type = Type::KEYPAD, .node = node, .code = 8}, 0},
        {{.type = Type::ACCELERATION, .node = node, .acceleration = &sample}, 9},
        {{.type = Type::RESTART}, 0},
    };
    for (const auto& [event, answer] : cases) EXPECT_EQ(engine.sendEvent(event), answer) << int(event.type);
    EXPECT_EQ(eval("seen"), "['enter', (0.5, 0.0, 0.0, 0.0)]");
}

TEST_F(PythonEngineTest, TargetsAreCalledByNameOrThemselves) {
    define("  def Done(self, *values): seen.append(values); return 1\n");
    PyObject* target = node->getPythonObject();
    EXPECT_TRUE(engine.executeFunction(target, "Done") && engine.executeFunctionWithTwoInts(target, "Done", 1, 2));
    EXPECT_TRUE(engine.executeFunctionWithTwoStrings(target, "Done", "a", "b"));
    EXPECT_TRUE(engine.executeCallFuncN(target, "Done", node));
    EXPECT_FALSE(engine.executeFunction(target, "Missing"));
    run("append = seen.append");
    EXPECT_FALSE(engine.executeFunctionWithString(PyDict_GetItemString(names.get(), "append"), "", "x"));
    EXPECT_EQ(eval("seen == [(), (1, 2), ('a', 'b'), (node,), 'x']"), "True");
}
