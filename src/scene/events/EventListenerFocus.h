#pragma once

#include "base/autoreleased.h"
#include "scene/events/EventFocus.h"
#include "scene/events/EventListener.h"

namespace engine {

/// Hears the focus change. Scripts can't.
class EventListenerFocus : public EventListener {
public:
    static EventListenerFocus* create() { return autoreleased(new EventListenerFocus); }
    bool checkAvailable() const override { return onFocusChanged != nullptr; }
    EventListenerFocus* clone() const override { return autoreleased(new EventListenerFocus(*this)); }

    std::function<void(Node* lost, Node* gained)> onFocusChanged;

private:
    EventListenerFocus() : EventListener(Type::FOCUS, "__cc_focus_event") {}
    void onEvent(Event* event) override {
        const auto* focus = static_cast<EventFocus*>(event);
        if (onFocusChanged) onFocusChanged(focus->getLost(), focus->getGained());
    }
};

}  // namespace engine
