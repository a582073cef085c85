#include "scene/events/Controller.h"

#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "platform/GamepadSource.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerController.h"

using namespace engine;

namespace {

/// Plays one step a poll.
struct PlayedSource : GamepadSource {
    using Step = std::function<void(GamepadListener&)>;
    explicit PlayedSource(std::vector<Step> steps) : steps(std::move(steps)) {}
    void start() override { next = 0; }
    void stop() override {}
    void poll(GamepadListener& listener) override {
        if (next < steps.size()) steps[next++](listener);
    }
    std::vector<Step> steps;
    size_t next = 0;
};

}  // namespace

TEST(Controller, ListenersHearOfEveryChange) {
    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    dispatcher->setEnabled(true);
    std::string heard;
    auto* listener = EventListenerController::create();
    listener->onConnected = [&](Controller* pad, Event*) { heard += "+" + pad->getDeviceName(); };
    listener->onDisconnected = [&](Controller* pad, Event*) { heard += "-" + pad->getDeviceName(); };
    const auto note = [&](const char* what) {
        return [&heard, what](Controller* pad, int key, Event*) {
            heard += what + std::to_string(key) + "=" + std::to_string(pad->getKeyStatus(key).value).substr(0, 4);
        };
    };
    listener->onKeyDown = note("down");
    listener->onKeyUp = note("up");
    listener->onKeyRepeat = note("repeat");
    listener->onAxisEvent = note("axis");
    dispatcher->addEventListenerWithFixedPriority(listener, 1);

    using Pad = GamepadListener;
    Controller::setSource(std::make_unique<PlayedSource>(std::vector<PlayedSource::Step>{
        [](Pad& pads) { pads.onGamepadConnected(2, "Pad"); },
        [](Pad& pads) { pads.onGamepadButton(2, ControllerKey::BUTTON_A, true, 0.5f, true); },
        [](Pad& pads) { pads.onGamepadButton(2, ControllerKey::BUTTON_A, true, 1, true); },
        [](Pad& pads) { pads.onGamepadButton(2, ControllerKey::BUTTON_A, false, 0, true); },
        [](Pad& pads) { pads.onGamepadAxis(2, ControllerKey::LEFT_STICK_Y, -1, true); },
        [](Pad& pads) { pads.onGamepadPause(2); },
        [](Pad& pads) { pads.onGamepadDisconnected(2); },
        [](Pad& pads) { pads.onGamepadDisconnected(2); },
    }));
    Controller::startDiscoveryController();
    std::vector<std::string> steps;
    for (int i = 0; i < 8; ++i) {
        heard.clear();
        Controller::pollControllers();
        steps.push_back(heard);
    }
    const std::vector<std::string> expected = {
        "+Pad", "down1004=0.50", "repeat1004=1.00", "up1004=0.00", "axis1001=-1.0", "down1023=1.00up1023=0.00", "-Pad",
        ""};
    EXPECT_EQ(steps, expected);
    Controller::setSource(nullptr);
    dispatcher->removeAllEventListeners();
}
