#include "scene/events/EventListenerMouse.h"

#include "scene/events/EventMouse.h"
#include "scene/events/EventWrapper.h"

namespace engine {

using MouseEventType = EventMouse::MouseEventType;

void EventListenerMouse::callScript(Event* event) const {
    const auto* mouse = static_cast<EventMouse*>(event);
    const MouseEventType type = mouse->getMouseEventType();
    const int code = static_cast<int>(type), button = mouse->getMouseButton();
    const float x = mouse->getCursorX(), y = mouse->getCursorY();
    const EventWrapper wrapper(event);
    if (type == MouseEventType::SCROLL) {
        _script.call("(Oi[iffff])", wrapper.get(), code, button, x, y, mouse->getScrollX(), mouse->getScrollY());
    } else if (type != MouseEventType::NONE) {
        _script.call("(Oi[iff])", wrapper.get(), code, button, x, y);
    }
}

void EventListenerMouse::onEvent(Event* event) {
    if (_script) return callScript(event);
    const auto call = [event](const Callback& callback) {
        if (callback) callback(event);
    };
    switch (static_cast<EventMouse*>(event)->getMouseEventType()) {
        case MouseEventType::DOWN:
            return call(onMouseDown);
        case MouseEventType::UP:
            return call(onMouseUp);
        case MouseEventType::MOVE:
            return call(onMouseMove);
        case MouseEventType::SCROLL:
            return call(onMouseScroll);
        case MouseEventType::NONE:
            return;
    }
}

}  // namespace engine
