#pragma once

#include "scene/events/Event.h"

namespace engine {

class Controller;

enum class ControllerEventType { CONNECTION, BUTTON_STATUS_CHANGED, AXIS_STATUS_CHANGED };

/// A game controller came or went, or one of its buttons or axes changed.
class EventController : public Event {
public:
    EventController(ControllerEventType type, Controller* controller, int keyCode = 0)
        : Event(Type::GAME_CONTROLLER), _controllerEventType(type), _controller(controller), _keyCode(keyCode) {}

    ControllerEventType getControllerEventType() const { return _controllerEventType; }
    Controller* getController() const { return _controller; }
    int getKeyCode() const { return _keyCode; }

private:
    const ControllerEventType _controllerEventType;
    Controller* const _controller;
    const int _keyCode;
};

}  // namespace engine
