#pragma once

#include "scene/events/EventListener.h"

namespace engine {

class EventCustom;

/// Hears the events of one name. Scripts get the event and its Python data.
class EventListenerCustom : public EventListener {
public:
    using Callback = std::function<void(EventCustom*)>;

    static EventListenerCustom* create(const std::string& name, Callback callback);
    bool checkAvailable() const override { return _onCustomEvent || _script; }
    EventListenerCustom* clone() const override { return create(getListenerID(), _onCustomEvent); }

private:
    EventListenerCustom(const std::string& name, Callback callback)
        : EventListener(Type::CUSTOM, name), _onCustomEvent(std::move(callback)) {}
    void onEvent(Event* event) override;

    const Callback _onCustomEvent;
};

}  // namespace engine
