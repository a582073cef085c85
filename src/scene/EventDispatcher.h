#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"

namespace engine {

class Event;
class EventListener;
class Node;

/// Keeps the listeners and hands each event to those of its kind: frontmost node first, or by fixed priority.
class EventDispatcher : public Ref {
public:
    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    /// The priority is not 0; lower ones come first, negative ones before the scene graph.
    void addEventListenerWithFixedPriority(EventListener* listener, int priority);
    void removeEventListener(EventListener* listener);
    void removeEventListenersForTarget(Node* node, bool recursive = false);
    void removeAllEventListeners();
    void pauseEventListenersForTarget(Node* node, bool recursive = false);
    void resumeEventListenersForTarget(Node* node, bool recursive = false);
    /// The node's place in the drawing order may have changed.
    void setDirtyForNode(Node* node);

    void setEnabled(bool enabled) { _isEnabled = enabled; }
    bool isEnabled() const { return _isEnabled; }
    void dispatchEvent(Event* event);
    void dispatchCustomEvent(const std::string& name, void* userData = nullptr);

private:
    bool _isEnabled = false;
};

}  // namespace engine
