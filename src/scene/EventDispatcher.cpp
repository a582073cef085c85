#include "scene/EventDispatcher.h"

namespace engine {

// The registry and the delivery land in the next steps; until then nobody is called.
void EventDispatcher::addEventListenerWithSceneGraphPriority(EventListener*, Node*) {}
void EventDispatcher::addEventListenerWithFixedPriority(EventListener*, int) {}
void EventDispatcher::removeEventListener(EventListener*) {}
void EventDispatcher::removeEventListenersForTarget(Node*, bool) {}
void EventDispatcher::removeAllEventListeners() {}
void EventDispatcher::pauseEventListenersForTarget(Node*, bool) {}
void EventDispatcher::resumeEventListenersForTarget(Node*, bool) {}
void EventDispatcher::setDirtyForNode(Node*) {}
void EventDispatcher::dispatchEvent(Event*) {}
void EventDispatcher::dispatchCustomEvent(const std::string&, void*) {}

}  // namespace engine
