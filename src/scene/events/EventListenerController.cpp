#include "scene/events/EventListenerController.h"

#include "scene/events/Controller.h"
#include "scene/events/EventController.h"

namespace engine {

void EventListenerController::onEvent(Event* event) {
    const auto* news = static_cast<EventController*>(event);
    Controller* controller = news->getController();
    const int key = news->getKeyCode();
    if (news->getControllerEventType() == ControllerEventType::CONNECTION) {
        const ConnectionCallback& callback = controller->isConnected() ? onConnected : onDisconnected;
        if (callback) callback(controller, event);
        return;
    }
    if (news->getControllerEventType() == ControllerEventType::AXIS_STATUS_CHANGED) {
        if (onAxisEvent) onAxisEvent(controller, key, event);
        return;
    }
    const bool pressed = controller->getKeyStatus(key).pressed;
    const bool wasPressed = controller->getPreviousKeyStatus(key).pressed;
    if (!pressed && !wasPressed) return;
    const KeyCallback& callback = !pressed ? onKeyUp : wasPressed ? onKeyRepeat : onKeyDown;
    if (callback) callback(controller, key, event);
}

}  // namespace engine
