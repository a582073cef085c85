#include "services/devices/ControllerManager.h"

#include "base/log.h"
#include "scene/events/Controller.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerController.h"
#include "script/ScriptCallback.h"

namespace engine {

/// Each method hears first which controller it is about.
template <typename... Values>
static void tell(const ScriptCallback& method, const Controller* controller, const char* format, Values... values) {
    if (controller) method.call(format, controller->getDeviceId(), controller->getDeviceName().c_str(), values...);
}

static EventListenerController* makeListener(PyObject* delegate) {
    const auto method = [delegate](const char* name) { return ScriptCallback(delegate, name); };
    const auto button = [&method](const char* name) {
        return [to = method(name)](Controller* controller, int key, Event*) { tell(to, controller, "(isi)", key); };
    };
    EventListenerController* listener = EventListenerController::create();
    listener->onConnected = [to = method("OnConnectController")](Controller* controller, Event*) {
        tell(to, controller, "(is)");
    };
    listener->onDisconnected = [to = method("OnDisconnectController")](Controller* controller, Event*) {
        if (controller && to.isAlive()) logDebug("onDisconnectedController:%d", controller->getDeviceId());
        tell(to, controller, "(is)");
    };
    listener->onKeyDown = button("OnButtonDown");
    listener->onKeyUp = button("OnButtonUp");
    listener->onAxisEvent = [to = method("OnAxisEvent")](Controller* controller, int axis, Event*) {
        if (controller) tell(to, controller, "(isif)", axis, controller->getKeyStatus(axis).value);
    };
    return listener;
}

ControllerManager::ControllerManager() = default;

ControllerManager::~ControllerManager() {
    stopDiscoveryController();
    setDelegate(nullptr);
}

void ControllerManager::setDelegate(PyObject* delegate) {
    getEventDispatcher()->removeEventListener(_listener);
    _listener = delegate ? makeListener(delegate) : nullptr;
    if (_listener) getEventDispatcher()->addEventListenerWithFixedPriority(_listener, 1);
}

void ControllerManager::startDiscoveryController() {
    Controller::startDiscoveryController();
}

void ControllerManager::stopDiscoveryController() {
    Controller::stopDiscoveryController();
}

}  // namespace engine
