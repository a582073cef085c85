#pragma once

#include "scene/EventListener.h"

namespace engine {

class EventCustom;

/// Hears the events of one name.
class EventListenerCustom : public EventListener {
public:
    using Callback = std::function<void(EventCustom*)>;

    static EventListenerCustom* create(const std::string& name, Callback callback);
    bool checkAvailable() const override { return _onCustomEvent != nullptr; }
    EventListenerCustom* clone() const override { return create(_listenerID, _onCustomEvent); }

private:
    Callback _onCustomEvent;
};

}  // namespace engine
