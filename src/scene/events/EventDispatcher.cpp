#include "scene/events/EventDispatcher.h"

#include <algorithm>
#include <array>
#include <map>
#include <unordered_set>
#include <utility>

#include "base/log.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Node.h"
#include "scene/Scene.h"
#include "scene/events/EventCustom.h"
#include "scene/events/EventListenerCustom.h"
#include "scene/events/EventListenerTouch.h"
#include "scene/events/EventTouch.h"
#include "scene/events/Touch.h"

namespace engine {

static const std::string oneByOneID = "__cc_touch_one_by_one";
static const std::string allAtOnceID = "__cc_touch_all_at_once";

/// By the event's type. Touches have the two above, custom events their names.
static const std::array<std::string, 8> inputIDs = {
    "", "__cc_keyboard", "__cc_acceleration", "__cc_mouse", "__cc_focus_event", "__cc_controller", "", "__cc_gyro"};

static const std::string& listenerIDOf(const Event& event) {
    if (event.getType() == Event::Type::CUSTOM) return static_cast<const EventCustom&>(event).getEventName();
    return inputIDs[static_cast<size_t>(event.getType())];
}

/// Listeners take an event of their ID to be of their kind, so the IDs of input can't be names of custom events.
static bool refusesName(const std::string& name) {
    if (!name.starts_with("__cc_")) return false;
    if (name != oneByOneID && name != allAtOnceID && std::ranges::find(inputIDs, name) == inputIDs.end()) return false;
    log("Warning: \"%s\" is reserved and can't be the name of a custom event", name.c_str());
    return true;
}

EventDispatcher::~EventDispatcher() {
    for (auto& [id, entry] : _entries) {
        for (Listeners* listeners : {&entry.fixed, &entry.sceneGraph}) {
            for (EventListener* listener : *listeners) {
                if (listener) unregister(*listener);
            }
        }
    }
}

EventDispatcher::Entry* EventDispatcher::find(const std::string& listenerID) {
    const auto found = _entries.find(listenerID);
    return found == _entries.end() ? nullptr : &found->second;
}

// --- Adding ---

void EventDispatcher::add(EventListener* listener, Node* node, int priority) {
    if (!listener || !listener->checkAvailable()) return;
    if (listener->_type == EventListener::Type::CUSTOM && refusesName(listener->_listenerID)) return;
    if (listener->_isRegistered) {
        log("Warning: an event listener can't be added twice; remove it first or add a copy");
        return;
    }
    listener->_node = node;
    listener->_fixedPriority = priority;
    listener->_isRegistered = true;
    listener->_paused = node;  // Until the node runs.
    if (_depth > 0) {
        _waiting.emplace_back(listener);
    } else {
        enter(listener);
    }
}

void EventDispatcher::enter(EventListener* listener) {
    Entry& entry = _entries[listener->_listenerID];
    if (listener->_fixedPriority != 0) {
        entry.fixed.emplace_back(listener);
        entry.fixedDirty = true;
        return;
    }
    Node* node = listener->_node;
    entry.sceneGraph.emplace_back(listener);
    entry.sceneGraphDirty = true;
    _listenersOfNode[node].push_back(listener);
    node->_hasListeners = true;
    if (node->isRunning()) resumeEventListenersForTarget(node);
}

void EventDispatcher::addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node) {
    if (node) add(listener, node, 0);
}

void EventDispatcher::addEventListenerWithFixedPriority(EventListener* listener, int priority) {
    if (priority == 0) {
        log("Warning: an event listener without a node needs a priority other than 0");
        return;
    }
    add(listener, nullptr, priority);
}

EventListenerCustom* EventDispatcher::addCustomEventListener(const std::string& name,
                                                             std::function<void(EventCustom*)> callback) {
    EventListenerCustom* listener = EventListenerCustom::create(name, std::move(callback));
    addEventListenerWithFixedPriority(listener, 1);
    return listener;
}

void EventDispatcher::setPriority(EventListener* listener, int priority) {
    if (!listener || !listener->_isRegistered || listener->_fixedPriority == 0) return;
    if (priority == 0 || priority == listener->_fixedPriority) return;
    listener->_fixedPriority = priority;
    if (Entry* entry = find(listener->_listenerID)) entry->fixedDirty = true;
}

// --- Removing ---

void EventDispatcher::unregister(EventListener& listener) {
    listener._isRegistered = false;
    Node* node = std::exchange(listener._node, nullptr);
    const auto found = _listenersOfNode.find(node);
    if (found == _listenersOfNode.end()) return;
    std::erase(found->second, &listener);
    if (!found->second.empty()) return;
    _listenersOfNode.erase(found);
    node->_hasListeners = false;
}

void EventDispatcher::removeEventListener(EventListener* listener) {
    if (!listener || !listener->_isRegistered) return;
    const RefPtr<EventListener> kept = listener;
    unregister(*listener);
    std::erase(_waiting, kept);
    Entry* entry = find(listener->_listenerID);
    if (!entry) return;
    for (Listeners* listeners : {&entry->fixed, &entry->sceneGraph}) {
        const auto place = std::find(listeners->begin(), listeners->end(), kept);
        if (place == listeners->end()) continue;
        if (_depth > 0) {
            _leaving.push_back(std::move(*place));
        } else {
            listeners->erase(place);
        }
        break;
    }
    if (_depth == 0 && entry->fixed.empty() && entry->sceneGraph.empty()) _entries.erase(listener->_listenerID);
}

void EventDispatcher::removeEventListenersForListenerID(const std::string& listenerID) {
    Listeners leaving;
    for (EventListener* listener : _waiting) {
        if (listener->_listenerID == listenerID) leaving.emplace_back(listener);
    }
    if (const Entry* entry = find(listenerID)) {
        leaving.insert(leaving.end(), entry->sceneGraph.begin(), entry->sceneGraph.end());
        leaving.insert(leaving.end(), entry->fixed.begin(), entry->fixed.end());
    }
    for (EventListener* listener : leaving) removeEventListener(listener);
}

void EventDispatcher::removeEventListenersForType(EventListener::Type type) {
    switch (type) {
        case EventListener::Type::TOUCH_ONE_BY_ONE:
            return removeEventListenersForListenerID(oneByOneID);
        case EventListener::Type::TOUCH_ALL_AT_ONCE:
            return removeEventListenersForListenerID(allAtOnceID);
        case EventListener::Type::KEYBOARD:
            return removeEventListenersForListenerID("__cc_keyboard");
        case EventListener::Type::MOUSE:
            return removeEventListenersForListenerID("__cc_mouse");
        case EventListener::Type::ACCELERATION:
            return removeEventListenersForListenerID("__cc_acceleration");
        default:
            return;
    }
}

void EventDispatcher::removeEventListenersForTarget(Node* node, bool recursive) {
    Listeners leaving;
    if (node->_hasListeners) {
        const std::vector<EventListener*>& own = _listenersOfNode[node];
        leaving.assign(own.begin(), own.end());
    }
    for (EventListener* listener : _waiting) {
        if (listener->_node == node) leaving.emplace_back(listener);
    }
    for (EventListener* listener : leaving) removeEventListener(listener);
    if (!recursive) return;
    for (Node* child : node->getChildren()) removeEventListenersForTarget(child, true);
}

void EventDispatcher::removeAllEventListeners() {
    // These belong to the engine and outlive a game.
    static const std::unordered_set<std::string> kept = {"event_come_to_foreground", "event_come_to_background",
                                                         "event_renderer_recreated", "event_textures_recovered"};
    std::vector<std::string> leaving;
    for (const auto& [id, entry] : _entries) leaving.push_back(id);
    for (EventListener* listener : _waiting) leaving.push_back(listener->_listenerID);
    for (const std::string& id : leaving) {
        if (!kept.contains(id)) removeEventListenersForListenerID(id);
    }
}

// --- Nodes ---

void EventDispatcher::pauseEventListenersForTarget(Node* node, bool recursive) {
    if (node->_hasListeners) {
        for (EventListener* listener : _listenersOfNode[node]) listener->_paused = true;
    }
    for (EventListener* listener : _waiting) {
        if (listener->_node == node) listener->_paused = true;
    }
    if (!recursive) return;
    for (Node* child : node->getChildren()) pauseEventListenersForTarget(child, true);
}

void EventDispatcher::resumeEventListenersForTarget(Node* node, bool recursive) {
    if (node->_hasListeners) {
        for (EventListener* listener : _listenersOfNode[node]) listener->_paused = false;
        _sceneOrderDirty = true;
    }
    for (EventListener* listener : _waiting) {
        if (listener->_node == node) listener->_paused = false;
    }
    if (!recursive) return;
    for (Node* child : node->getChildren()) resumeEventListenersForTarget(child, true);
}

// --- Order ---

void EventDispatcher::sort(Entry& entry) {
    if (entry.deliveries > 0) return;
    if (entry.fixedDirty) {
        entry.fixedDirty = false;
        // Empty places stay where they are asked for least.
        std::stable_sort(entry.fixed.begin(), entry.fixed.end(), [](const auto& a, const auto& b) {
            return (a ? a->_fixedPriority : 0) < (b ? b->_fixedPriority : 0);
        });
    }
    // It takes a walk through the whole scene, which most entries don't need.
    if (entry.sceneGraphDirty && entry.sceneGraph.size() > 1 && Director::getInstance()->getRunningScene()) {
        entry.sceneGraphDirty = false;
        sortBySceneGraph(entry);
    }
}

/// Those with listeners, as the renderer visits them: from the back of the picture to the front.
void EventDispatcher::collectNodes(Node* node, std::vector<Node*>& nodes) {
    node->sortAllChildren();
    const Vector<Node*>& children = node->getChildren();
    auto child = children.begin();
    for (; child != children.end() && (*child)->_localZOrder < 0; ++child) collectNodes(*child, nodes);
    if (node->_hasListeners) nodes.push_back(node);
    for (; child != children.end(); ++child) collectNodes(*child, nodes);
}

void EventDispatcher::sortBySceneGraph(Entry& entry) {
    for (const auto& listener : entry.sceneGraph) {
        if (listener) listener->_node->_listenerOrder = 0;
    }
    std::vector<Node*> nodes;
    collectNodes(Director::getInstance()->getRunningScene(), nodes);
    std::ranges::stable_sort(nodes, {}, &Node::_globalZOrder);
    for (size_t i = 0; i < nodes.size(); ++i) nodes[i]->_listenerOrder = static_cast<int>(i) + 1;
    std::ranges::stable_sort(entry.sceneGraph, std::greater(), [](const RefPtr<EventListener>& listener) {
        return listener ? listener->_node->_listenerOrder : 0;
    });
}

// --- Delivery ---

static bool isEligible(const EventListener* listener) {
    if (!listener || !listener->isEnabled() || listener->isPaused()) return false;
    const Node* node = listener->getAssociatedNode();
    return !node || !node->isPendingDelete();
}

/// Offers to the fixed listeners with a negative priority, or to the others.
bool EventDispatcher::offerTo(const Listeners& listeners, bool negative, const Offer& call) {
    // Nothing is erased or moved during a delivery, but places may become empty.
    return std::ranges::any_of(listeners, [&](EventListener* listener) {
        return isEligible(listener) && (listener->_fixedPriority < 0) == negative && call(*listener);
    });
}

bool EventDispatcher::offerByCamera(const Listeners& listeners, const Offer& call) {
    Scene* scene = Director::getInstance()->getRunningScene();
    if (!scene) return false;
    std::vector<const RefPtr<EventListener>*> eligible;  // Their places, which they leave when they are removed.
    eligible.reserve(listeners.size());
    for (const auto& place : listeners) {
        if (isEligible(place)) eligible.push_back(&place);
    }
    if (eligible.empty()) return false;
    const std::vector<Camera*> list = scene->getCameras();
    const std::vector<RefPtr<Camera>> cameras(list.rbegin(), list.rend());  // The last one draws in front.
    for (const auto& camera : cameras) {
        if (!camera->isVisible()) continue;
        for (const auto* place : eligible) {
            EventListener* listener = *place;
            if (!listener || listener->_node->isPendingDelete()) continue;
            if ((listener->_node->getCameraMask() & camera->getCameraFlag()) && call(*listener)) return true;
        }
    }
    return false;
}

bool EventDispatcher::offer(Entry& entry, bool byCamera, const Offer& call) {
    sort(entry);
    struct Delivery {
        explicit Delivery(int& count) : count(count) { ++count; }
        ~Delivery() { --count; }
        int& count;
    } const delivery(entry.deliveries);
    return offerTo(entry.fixed, true, call) ||
           (byCamera ? offerByCamera(entry.sceneGraph, call) : offerTo(entry.sceneGraph, false, call)) ||
           offerTo(entry.fixed, false, call);
}

void EventDispatcher::dispatchEvent(Event* event) {
    if (!_isEnabled) return;
    if (std::exchange(_sceneOrderDirty, false)) {
        for (auto& [id, entry] : _entries) entry.sceneGraphDirty = true;
    }

    struct Delivery {
        Delivery(EventDispatcher& dispatcher, Event& event) : dispatcher(dispatcher), event(event) {
            ++dispatcher._depth;
            event.startDelivery();
        }
        ~Delivery() {
            event.setCurrentTarget(nullptr);  // A script may keep the event longer than the node lives.
            if (--dispatcher._depth == 0) dispatcher.settleChanges();
        }
        EventDispatcher& dispatcher;
        Event& event;
    } const delivery(*this, *event);
    deliver(event);
}

void EventDispatcher::deliver(Event* event) {
    if (event->getType() == Event::Type::TOUCH) return deliverTouches(static_cast<EventTouch&>(*event));
    const std::string& id = listenerIDOf(*event);
    if (event->getType() == Event::Type::CUSTOM && refusesName(id)) return;
    Entry* entry = find(id);
    if (!entry) return;
    offer(*entry, event->getType() == Event::Type::MOUSE, [event](EventListener& listener) {
        event->setCurrentTarget(listener._node);
        listener.onEvent(event);
        return event->isStopped();
    });
}

void EventDispatcher::dispatchCustomEvent(const std::string& name, void* userData) {
    if (!_isEnabled || !_entries.contains(name)) return;
    EventCustom event(name);
    event.setUserData(userData);
    dispatchEvent(&event);
}

void EventDispatcher::settleChanges() {
    // They go last: what the scripts gave them may, as it dies, add listeners or send events.
    const Listeners leaving = std::exchange(_leaving, {});
    if (!leaving.empty()) {
        for (auto& [id, entry] : _entries) {
            std::erase(entry.fixed, nullptr);
            std::erase(entry.sceneGraph, nullptr);
        }
        std::erase_if(_entries,
                      [](const auto& item) { return item.second.fixed.empty() && item.second.sceneGraph.empty(); });
    }
    for (EventListener* listener : std::exchange(_waiting, {})) enter(listener);
}

// --- Touches ---

/// A new touch has the number of one whose end may never have come.
void EventDispatcher::forgetClaims(const Entry& entry, int touch) {
    for (const Listeners* listeners : {&entry.fixed, &entry.sceneGraph}) {
        for (EventListener* listener : *listeners) {
            if (listener) std::erase(static_cast<EventListenerTouchOneByOne*>(listener)->_claimedTouches, touch);
        }
    }
}

/// True when the touch goes no further.
bool EventDispatcher::offerTouch(EventListener& listener, Touch* touch, EventTouch& event, bool& swallowed) {
    auto& taker = static_cast<EventListenerTouchOneByOne&>(listener);
    event.setCurrentTarget(taker._node);
    auto& claims = taker._claimedTouches;
    const int id = touch->getID();
    const auto claim = std::ranges::find(claims, id);
    bool claimed = claim != claims.end();
    const auto tell = [&](const std::function<void(Touch*, Event*)>& callback) {
        if (claimed && callback) callback(touch, &event);
    };
    switch (event.getEventCode()) {
        case EventTouch::EventCode::BEGAN:
            if (taker._node && !taker._node->isVisibleInHierarchy()) return false;
            claimed = taker.onTouchBegan && taker.onTouchBegan(touch, &event);
            if (claimed && taker._isRegistered) claims.push_back(id);
            break;
        case EventTouch::EventCode::MOVED:
            tell(taker.onTouchMoved);
            break;
        case EventTouch::EventCode::ENDED:
        case EventTouch::EventCode::CANCELLED:
            // One claim: who took the touch through two cameras hears its end twice, too.
            if (claimed) claims.erase(claim);
            tell(event.getEventCode() == EventTouch::EventCode::ENDED ? taker.onTouchEnded : taker.onTouchCancelled);
            break;
    }
    if (event.isStopped()) return true;
    swallowed = claimed && taker._isRegistered && taker._needSwallow;
    return swallowed;
}

void EventDispatcher::deliverTouches(EventTouch& event) {
    std::vector<Touch*> left = event.getTouches();
    if (Entry* entry = find(oneByOneID)) {
        for (Touch* touch : event.getTouches()) {
            if (event.getEventCode() == EventTouch::EventCode::BEGAN) forgetClaims(*entry, touch->getID());
            bool swallowed = false;
            offer(*entry, true, [&](EventListener& listener) { return offerTouch(listener, touch, event, swallowed); });
            if (event.isStopped()) return;
            if (swallowed) std::erase(left, touch);
        }
    }
    Entry* entry = find(allAtOnceID);
    if (!entry || left.empty()) return;
    offer(*entry, true, [&](EventListener& listener) {
        auto& taker = static_cast<EventListenerTouchAllAtOnce&>(listener);
        event.setCurrentTarget(taker._node);
        const EventListenerTouchAllAtOnce::Callback* const callbacks[] = {
            &taker.onTouchesBegan, &taker.onTouchesMoved, &taker.onTouchesEnded, &taker.onTouchesCancelled};
        const auto& callback = *callbacks[static_cast<int>(event.getEventCode())];
        if (callback) callback(left, &event);
        return event.isStopped();
    });
}

}  // namespace engine
