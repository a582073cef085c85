#pragma once

#include "base/autoreleased.h"
#include "scene/events/EventListener.h"

namespace engine {

class Controller;

/// Hears the game controllers. Scripts hear them through the controller manager.
class EventListenerController : public EventListener {
public:
    static EventListenerController* create() { return autoreleased(new EventListenerController); }
    bool checkAvailable() const override { return true; }
    EventListenerController* clone() const override { return nullptr; }

    using ConnectionCallback = std::function<void(Controller*, Event*)>;
    using KeyCallback = std::function<void(Controller*, int keyCode, Event*)>;
    ConnectionCallback onConnected;
    ConnectionCallback onDisconnected;
    KeyCallback onKeyDown;
    KeyCallback onKeyUp;
    /// A button's value changed while it is down.
    KeyCallback onKeyRepeat;
    KeyCallback onAxisEvent;

private:
    EventListenerController() : EventListener(Type::GAME_CONTROLLER, "__cc_controller") {}
    void onEvent(Event* event) override;
};

}  // namespace engine
