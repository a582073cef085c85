#include "scene/events/EventListenerCustom.h"

#include "base/autoreleased.h"
#include "scene/events/EventCustom.h"
#include "scene/events/EventWrapper.h"

namespace engine {

EventListenerCustom* EventListenerCustom::create(const std::string& name, Callback callback) {
    return autoreleased(new EventListenerCustom(name, std::move(callback)));
}

void EventListenerCustom::onEvent(Event* event) {
    auto* custom = static_cast<EventCustom*>(event);
    if (_script) {
        const EventWrapper wrapper(event);
        PyObject* data = custom->getPyUserData();
        _script.call("(OO)", wrapper.get(), data ? data : Py_None);
    } else if (_onCustomEvent) {
        _onCustomEvent(custom);
    }
}

}  // namespace engine
