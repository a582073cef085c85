#pragma once

#include "scene/events/Event.h"

namespace engine {

/// The keyboard's focus went from one node to another.
class EventFocus : public Event {
public:
    EventFocus(Node* gained, Node* lost) : Event(Type::FOCUS), _gained(gained), _lost(lost) {}
    Node* getGained() const { return _gained; }
    Node* getLost() const { return _lost; }

private:
    Node* const _gained;
    Node* const _lost;
};

}  // namespace engine
