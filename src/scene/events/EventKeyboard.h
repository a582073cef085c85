#pragma once

#include "platform/KeyCode.h"
#include "scene/events/Event.h"

namespace engine {

/// A key went down or up. Some events of the window and the application come as keys too.
class EventKeyboard : public Event {
public:
    using KeyCode = engine::KeyCode;

    EventKeyboard(KeyCode keyCode, bool pressed) : Event(Type::KEYBOARD), _keyCode(keyCode), _pressed(pressed) {}

    KeyCode getKeyCode() const { return _keyCode; }
    bool isPressed() const { return _pressed; }

private:
    KeyCode _keyCode;
    bool _pressed;
};

}  // namespace engine
