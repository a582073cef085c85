#include "scene/EventListenerCustom.h"

#include "scene/EventCustom.h"

namespace engine {

EventListenerCustom* EventListenerCustom::create(const std::string& name, Callback callback) {
    auto* listener = new EventListenerCustom;
    listener->autorelease();
    listener->_onCustomEvent = std::move(callback);
    listener->init(Type::CUSTOM, name, [listener](Event* event) {
        if (listener->_onCustomEvent) listener->_onCustomEvent(static_cast<EventCustom*>(event));
    });
    return listener;
}

}  // namespace engine
