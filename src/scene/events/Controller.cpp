#include "scene/events/Controller.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/log.h"
#include "platform/GamepadSource.h"
#include "scene/Director.h"
#include "scene/events/EventController.h"
#include "scene/events/EventDispatcher.h"
#include "script/PythonHold.h"

namespace engine {

namespace {

/// The controllers that the source has found.
class Controllers : public GamepadListener {
public:
    static Controllers& getInstance() {
        static auto* controllers = new Controllers;
        return *controllers;
    }

    /// Who starts to look hears of all that are there, so the next game begins with none.
    void reset(std::unique_ptr<GamepadSource> source) {
        _list.clear();
        _source = std::move(source);
    }
    void start() {
        if (!_source) _source = GamepadSource::create();
        _source->start();
    }
    void stop() {
        if (_source) _source->stop();
    }
    void poll() {
        if (_source) _source->poll(*this);
    }
    Controller* findByTag(int tag) const {
        const auto found =
            std::ranges::find_if(_list, [tag](const Entry& entry) { return entry.controller->getTag() == tag; });
        return found == _list.end() ? nullptr : found->controller.get();
    }

    void onGamepadConnected(int pad, const std::string& name) override {
        _list.push_back({pad, std::make_unique<Controller>(name)});
        _list.back().controller->onConnected();
    }
    void onGamepadDisconnected(int pad) override {
        const auto found = findPad(pad);
        if (found == _list.end()) return log("disconnect:Could not find the controller");
        const std::unique_ptr<Controller> controller = std::move(found->controller);
        _list.erase(found);
        controller->onDisconnected();
    }
    void onGamepadButton(int pad, int key, bool pressed, float value, bool analog) override {
        if (Controller* controller = find(pad)) controller->onButtonEvent(key, pressed, value, analog);
    }
    void onGamepadAxis(int pad, int key, float value, bool analog) override {
        if (Controller* controller = find(pad)) controller->onAxisEvent(key, value, analog);
    }
    void onGamepadPause(int pad) override {
        if (!find(pad)) return log("Could not find the controller");
        onGamepadButton(pad, ControllerKey::PAUSE, true, 1, false);
        onGamepadButton(pad, ControllerKey::PAUSE, false, 0, false);
    }

private:
    struct Entry {
        int pad;
        std::unique_ptr<Controller> controller;
    };

    Controllers() {
        Director::addResetStep(ResetStep::EVENTS, [this] { reset(nullptr); });
    }
    std::vector<Entry>::iterator findPad(int pad) { return std::ranges::find(_list, pad, &Entry::pad); }
    Controller* find(int pad) {
        const auto found = findPad(pad);
        return found == _list.end() ? nullptr : found->controller.get();
    }

    std::vector<Entry> _list;
    std::unique_ptr<GamepadSource> _source;
};

}  // namespace

void Controller::startDiscoveryController() {
    Controllers::getInstance().start();
}
void Controller::stopDiscoveryController() {
    Controllers::getInstance().stop();
}
void Controller::pollControllers() {
    Controllers::getInstance().poll();
}
void Controller::setSource(std::unique_ptr<GamepadSource> source) {
    Controllers::getInstance().reset(std::move(source));
}
Controller* Controller::getControllerByTag(int tag) {
    return Controllers::getInstance().findByTag(tag);
}

static void dispatch(EventController event) {
    const PythonHold hold;
    Director::getInstance()->getEventDispatcher()->dispatchEvent(&event);
}

void Controller::onConnected() {
    _connected = true;
    dispatch({ControllerEventType::CONNECTION, this});
}

void Controller::onDisconnected() {
    _connected = false;
    dispatch({ControllerEventType::CONNECTION, this});
}

void Controller::onButtonEvent(int key, bool pressed, float value, bool analog) {
    const int index = indexOf(key);
    _previousStatus[index] = std::exchange(_status[index], {pressed, value, analog});
    dispatch({ControllerEventType::BUTTON_STATUS_CHANGED, this, key});
}

void Controller::onAxisEvent(int key, float value, bool analog) {
    const int index = indexOf(key);
    _previousStatus[index] = std::exchange(_status[index], {_status[index].pressed, value, analog});
    dispatch({ControllerEventType::AXIS_STATUS_CHANGED, this, key});
}

}  // namespace engine
