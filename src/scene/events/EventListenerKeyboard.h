#pragma once

#include "base/autoreleased.h"
#include "platform/KeyCode.h"
#include "scene/events/EventListener.h"

namespace engine {

/// Hears keys go down and up. Scripts get the event, whether the key went down, and its code.
class EventListenerKeyboard : public EventListener {
public:
    static EventListenerKeyboard* create() { return autoreleased(new EventListenerKeyboard); }
    bool checkAvailable() const override { return _script || onKeyPressed || onKeyReleased; }
    EventListenerKeyboard* clone() const override { return autoreleased(new EventListenerKeyboard(*this)); }

    using Callback = std::function<void(KeyCode, Event*)>;
    Callback onKeyPressed;
    Callback onKeyReleased;

private:
    EventListenerKeyboard() : EventListener(Type::KEYBOARD, "__cc_keyboard") {}
    void onEvent(Event* event) override;
};

}  // namespace engine
