#include "drawing/Layer.h"

#include "base/autoreleased.h"
#include "platform/Device.h"
#include "scene/Director.h"
#include "scene/ScriptEngineProtocol.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerKeyboard.h"
#include "scene/events/EventListenerMotion.h"

namespace engine {

Layer::Layer() {
    _ignoreAnchorPointForPosition = true;
    Node::setAnchorPoint({0.5f, 0.5f});
}

Layer::~Layer() = default;

Layer* Layer::create() {
    return autoreleased(new Layer, &Layer::init);
}

bool Layer::init() {
    setContentSize(_director->getWinSize());
    return true;
}

std::string Layer::getDescription() const {
    return "<Layer | Tag = " + std::to_string(_tag) + ">";
}

void Layer::removeListener(RefPtr<EventListener>& listener) {
    _eventDispatcher->removeEventListener(listener);
    listener = nullptr;
}

void Layer::setKeyboardEnabled(bool enabled) {
    if (enabled == isKeyboardEnabled()) return;
    if (!enabled) return removeListener(_keyboardListener);
    auto* listener = EventListenerKeyboard::create();
    listener->onKeyPressed = [this](KeyCode key, Event* event) { onKeyPressed(key, event); };
    listener->onKeyReleased = [this](KeyCode key, Event* event) { onKeyReleased(key, event); };
    _keyboardListener = listener;
    _eventDispatcher->addEventListenerWithSceneGraphPriority(listener, this);
}

void Layer::onKeyReleased(KeyCode key, Event* event) {
    sendToScripts({.type = ScriptEvent::Type::KEYPAD, .node = this, .code = static_cast<int>(key), .event = event});
}

void Layer::setAccelerometerEnabled(bool enabled) {
    if (enabled == isAccelerometerEnabled()) return;
    Device::setAccelerometerEnabled(enabled);
    if (!enabled) return removeListener(_accelerationListener);
    _accelerationListener = EventListenerAcceleration::create(
        [this](Acceleration* acceleration, Event* event) { onAcceleration(acceleration, event); });
    _eventDispatcher->addEventListenerWithSceneGraphPriority(_accelerationListener, this);
}

void Layer::setAccelerometerInterval(double interval) {
    if (isAccelerometerEnabled() && _running) Device::setAccelerometerInterval(static_cast<float>(interval));
}

void Layer::onAcceleration(Acceleration* acceleration, Event* event) {
    sendToScripts(
        {.type = ScriptEvent::Type::ACCELERATION, .node = this, .event = event, .acceleration = acceleration});
}

}  // namespace engine
