#include "scene/EventListener.h"

namespace engine {

bool EventListener::init(Type type, const std::string& listenerID, std::function<void(Event*)> onEvent) {
    _type = type;
    _listenerID = listenerID;
    _onEvent = std::move(onEvent);
    _isRegistered = false;
    _paused = true;
    _isEnabled = true;
    return true;
}

}  // namespace engine
