#include "drawing/Layer.h"

#include "bindings/base/PythonEngine.h"
#include "scene/Director.h"
#include "scene/ScriptEngineManager.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventKeyboard.h"
#include "scene/events/EventMotion.h"
#include "script/PyWrapper.h"
#include "support/ScriptTest.h"

using namespace engine;

using LayerTest = ScriptTest;

TEST_F(LayerTest, TellsItsScriptOfKeysAndMotion) {
    ScriptEngineManager::getInstance()->setScriptEngine(PythonEngine::getInstance());
    ASSERT_TRUE(
        run("from C_object import CLayer\n"
            "seen = []\n"
            "class Menu(CLayer):\n"
            "    def OnKeypad(self, key): seen.append(key)\n"
            "    def OnAcceleration(self, *sample): seen.append(sample)\n"
            "menu = Menu()\n"));
    auto* layer = static_cast<Layer*>(PyWrapper::from(PyDict_GetItemString(names.get(), "menu"))->object);
    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    dispatcher->setEnabled(true);
    const auto release = [&](KeyCode key) {
        EventKeyboard event(key, false);
        dispatcher->dispatchEvent(&event);
    };
    layer->onEnter();
    layer->setKeypadEnabled(true);
    layer->setKeyboardEnabled(true);
    release(KeyCode::BACKSPACE);
    release(KeyCode::SPACE);
    EXPECT_EQ(eval("seen"), "[7]");
    layer->setKeyboardEnabled(false);
    release(KeyCode::BACKSPACE);
    EXPECT_EQ(eval("seen"), "[7]");

    layer->setAccelerometerEnabled(true);
    Acceleration sample;
    sample.x = 1, sample.y = 2, sample.z = 3, sample.timestamp = 4;
    EventAcceleration event(&sample);
    dispatcher->dispatchEvent(&event);
    EXPECT_EQ(eval("seen[1:]"), "[(1.0, 2.0, 3.0, 4.0)]");
    layer->setAccelerometerEnabled(false);
    layer->onExit();
}
