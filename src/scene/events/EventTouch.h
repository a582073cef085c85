#pragma once

#include <utility>
#include <vector>

#include "scene/events/Event.h"

namespace engine {

class Touch;

/// Touches that began, moved or ended together.
class EventTouch : public Event {
public:
    enum class EventCode { BEGAN, MOVED, ENDED, CANCELLED };

    /// The sender owns the touches.
    EventTouch(EventCode code, std::vector<Touch*> touches)
        : Event(Type::TOUCH), _eventCode(code), _touches(std::move(touches)) {}

    EventCode getEventCode() const { return _eventCode; }
    const std::vector<Touch*>& getTouches() const { return _touches; }

private:
    EventCode _eventCode;
    std::vector<Touch*> _touches;
};

}  // namespace engine
