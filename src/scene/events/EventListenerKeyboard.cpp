#include "scene/events/EventListenerKeyboard.h"

#include "scene/events/EventKeyboard.h"
#include "scene/events/EventWrapper.h"

namespace engine {

void EventListenerKeyboard::onEvent(Event* event) {
    const auto* keyboard = static_cast<EventKeyboard*>(event);
    if (_script) {
        const EventWrapper wrapper(event);
        _script.call("(OBi)", wrapper.get(), keyboard->isPressed(), static_cast<int>(keyboard->getKeyCode()));
        return;
    }
    const Callback& callback = keyboard->isPressed() ? onKeyPressed : onKeyReleased;
    if (callback) callback(keyboard->getKeyCode(), event);
}

}  // namespace engine
