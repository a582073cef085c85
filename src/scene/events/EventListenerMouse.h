#pragma once

#include "base/autoreleased.h"
#include "scene/events/EventListener.h"

namespace engine {

/// Hears the mouse. Scripts get the event, its kind (1 down, 2 up, 3 move, 4 scroll) and a list: the button, the
/// cursor's x and y, and for a scroll how far the wheel turned in x and y.
class EventListenerMouse : public EventListener {
public:
    static EventListenerMouse* create() { return autoreleased(new EventListenerMouse); }
    bool checkAvailable() const override { return true; }
    EventListenerMouse* clone() const override { return autoreleased(new EventListenerMouse(*this)); }

    using Callback = std::function<void(Event*)>;
    Callback onMouseDown;
    Callback onMouseUp;
    Callback onMouseMove;
    Callback onMouseScroll;

private:
    EventListenerMouse() : EventListener(Type::MOUSE, "__cc_mouse") {}
    void onEvent(Event* event) override;
    void callScript(Event* event) const;
};

}  // namespace engine
