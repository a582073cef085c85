#include "base/log.h"
#include "scene/events/EventListenerController.h"
#include "scene/events/EventListenerCustom.h"
#include "scene/events/EventListenerFocus.h"
#include "scene/events/EventListenerKeyboard.h"
#include "scene/events/EventListenerMotion.h"
#include "scene/events/EventListenerMouse.h"
#include "scene/events/EventListenerTouch.h"
#include "script/ScriptType.h"

namespace engine {

static EventListener* makeListener(EventListener::Type type, const std::string& eventName) {
    using Type = EventListener::Type;
    switch (type) {
        case Type::TOUCH_ONE_BY_ONE:
            return EventListenerTouchOneByOne::create();
        case Type::TOUCH_ALL_AT_ONCE:
            return EventListenerTouchAllAtOnce::create();
        case Type::KEYBOARD:
            return EventListenerKeyboard::create();
        case Type::MOUSE:
            return EventListenerMouse::create();
        case Type::ACCELERATION:
            return EventListenerAcceleration::create(nullptr);
        case Type::FOCUS:
            return EventListenerFocus::create();
        case Type::GAME_CONTROLLER:
            return EventListenerController::create();
        case Type::CUSTOM:
            return eventName.empty() ? nullptr : EventListenerCustom::create(eventName, nullptr);
        case Type::GYRO:
            return EventListenerGyro::create(nullptr);
    }
    return nullptr;
}

/// Why the callback will never be called; null when it can be.
static const char* whatIsMissing(EventListener::Type type, PyObject* callback, const std::string& eventName) {
    using Type = EventListener::Type;
    switch (type) {
        case Type::TOUCH_ONE_BY_ONE:
        case Type::TOUCH_ALL_AT_ONCE:
            return "touches come to nodes, after SetTouchEnabled(1)";
        case Type::FOCUS:
            return "scripts don't hear of the focus";
        case Type::GAME_CONTROLLER:
            return "controllers are heard through CControllerManager";
        case Type::CUSTOM:
            if (eventName.empty()) return "the event's name is missing";
            break;
        case Type::KEYBOARD:
        case Type::MOUSE:
        case Type::ACCELERATION:
        case Type::GYRO:
            break;
        default:
            return "there is no such type";
    }
    return PyCallable_Check(callback) ? nullptr : "the callback can't be called";
}

/// A script adds it to a node or to the dispatcher.
static EventListener* createListener(uint8_t type, PyObject* callback, Opt<const char*> eventName) {
    const std::string name = eventName.value ? eventName.value : "";
    if (const char* missing = whatIsMissing(EventListener::Type(type), callback, name)) {
        logError("A CEventListener of type %d won't hear anything: %s", type, missing);
    }
    EventListener* listener = makeListener(EventListener::Type(type), name);
    if (listener) listener->setPyCallback(callback);
    return listener;
}

static constexpr ScriptMethod listenerMethods[] = {
    method<"EventListener", "SetEnabled", [](EventListener& listener, bool on) { listener.setEnabled(on); }>(
        "SetEnabled(enabled)"),
    method<"EventListener", "IsEnabled", [](EventListener& listener) { return listener.isEnabled(); }>("IsEnabled"),
};

extern ScriptType cEventListener;
ScriptType cEventListener{
    .name = "CEventListener",
    .wraps = &scriptTypeOf<EventListener>,
    .methods = listenerMethods,
    .creator = creator<createListener>("(type, callback)", "eventName"),
    .creationError = "EventListener",
    .entrusted = true,
};

}  // namespace engine
