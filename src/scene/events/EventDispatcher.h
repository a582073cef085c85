#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "scene/events/EventListener.h"

namespace engine {

class EventCustom;
class EventListenerCustom;
class EventTouch;
class Node;
class Touch;

/// Keeps the listeners and hands each event to those of its kind: negative priorities, then the nodes from the front of
/// the picture to the back, then positive priorities.
///
/// Listeners may come, go and send further events in the middle of a delivery. Who goes is never called again; who
/// comes waits until the outermost delivery is over. Orders are worked out when an event needs them. Each node keeps
/// its own place in the order, so that a big scene is walked without a look-up.
class EventDispatcher : public Ref {
public:
    ~EventDispatcher() override;

    /// The listener follows its node: it rests while the node isn't running, and goes with it.
    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    /// The priority is not 0; lower ones come first.
    void addEventListenerWithFixedPriority(EventListener* listener, int priority);
    EventListenerCustom* addCustomEventListener(const std::string& name, std::function<void(EventCustom*)> callback);
    /// For listeners with a fixed priority.
    void setPriority(EventListener* listener, int priority);

    void removeEventListener(EventListener* listener);
    void removeEventListenersForType(EventListener::Type type);
    void removeEventListenersForListenerID(const std::string& listenerID);
    void removeCustomEventListeners(const std::string& name) { removeEventListenersForListenerID(name); }
    void removeEventListenersForTarget(Node* node, bool recursive = false);
    void removeAllEventListeners();
    bool hasEventListeners(const std::string& listenerID) const { return _entries.contains(listenerID); }

    void pauseEventListenersForTarget(Node* node, bool recursive = false);
    void resumeEventListenersForTarget(Node* node, bool recursive = false);
    /// The node's place in the drawing order, or that of its subtree, may have changed.
    void setDirtyForNode(Node*) { _sceneOrderDirty = true; }

    /// While off, every event is dropped.
    void setEnabled(bool enabled) { _isEnabled = enabled; }
    bool isEnabled() const { return _isEnabled; }
    void dispatchEvent(Event* event);
    void dispatchCustomEvent(const std::string& name, void* userData = nullptr);

private:
    using Listeners = std::vector<RefPtr<EventListener>>;
    /// The listeners of one ID. One that goes during a delivery leaves an empty place until the end of it.
    struct Entry {
        Listeners fixed;
        Listeners sceneGraph;
        bool fixedDirty = false;
        bool sceneGraphDirty = false;
        int deliveries = 0;  // Under way: the order must not change now.
    };
    /// True ends the delivery.
    using Offer = std::function<bool(EventListener&)>;

    void add(EventListener* listener, Node* node, int priority);
    void enter(EventListener* listener);
    void unregister(EventListener& listener);
    Entry* find(const std::string& listenerID);

    void sort(Entry& entry);
    void sortBySceneGraph(Entry& entry);
    static void collectNodes(Node* node, std::vector<Node*>& nodes);

    bool offer(Entry& entry, bool byCamera, const Offer& call);
    static bool offerTo(const Listeners& listeners, bool negative, const Offer& call);
    static bool offerByCamera(const Listeners& listeners, const Offer& call);
    void deliver(Event* event);
    void deliverTouches(EventTouch& event);
    static void forgetClaims(const Entry& entry, int touch);
    static bool offerTouch(EventListener& listener, Touch* touch, EventTouch& event, bool& swallowed);
    /// Carries out what had to wait for the end of a delivery.
    void settleChanges();

    std::unordered_map<std::string, Entry> _entries;
    std::unordered_map<Node*, std::vector<EventListener*>> _listenersOfNode;
    Listeners _waiting;
    Listeners _leaving;  // One of them may be in the middle of its call.
    int _depth = 0;
    bool _sceneOrderDirty = false;
    bool _isEnabled = false;
};

}  // namespace engine
