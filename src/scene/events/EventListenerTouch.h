#pragma once

#include <vector>

#include "base/autoreleased.h"
#include "scene/events/EventListener.h"

namespace engine {

class Touch;

/// Hears one touch at a time and may claim it.
class EventListenerTouchOneByOne : public EventListener {
public:
    static EventListenerTouchOneByOne* create() { return autoreleased(new EventListenerTouchOneByOne); }
    bool checkAvailable() const override { return onTouchBegan != nullptr; }
    EventListenerTouchOneByOne* clone() const override { return autoreleased(new EventListenerTouchOneByOne(*this)); }

    /// A claimed touch is kept from the listeners behind.
    void setSwallowTouches(bool swallow) { _needSwallow = swallow; }
    bool isSwallowTouches() const { return _needSwallow; }

    std::function<bool(Touch*, Event*)> onTouchBegan;
    std::function<void(Touch*, Event*)> onTouchMoved;
    std::function<void(Touch*, Event*)> onTouchEnded;
    std::function<void(Touch*, Event*)> onTouchCancelled;

private:
    friend class EventDispatcher;

    EventListenerTouchOneByOne() : EventListener(Type::TOUCH_ONE_BY_ONE, "__cc_touch_one_by_one") {}

    std::vector<int> _claimedTouches;  // Their ids: a new touch may live at an old one's address.
    bool _needSwallow = false;
};

/// Hears the touches of an event together.
class EventListenerTouchAllAtOnce : public EventListener {
public:
    static EventListenerTouchAllAtOnce* create() { return autoreleased(new EventListenerTouchAllAtOnce); }
    bool checkAvailable() const override {
        return onTouchesBegan || onTouchesMoved || onTouchesEnded || onTouchesCancelled;
    }
    EventListenerTouchAllAtOnce* clone() const override { return autoreleased(new EventListenerTouchAllAtOnce(*this)); }

    using Callback = std::function<void(const std::vector<Touch*>&, Event*)>;
    Callback onTouchesBegan;
    Callback onTouchesMoved;
    Callback onTouchesEnded;
    Callback onTouchesCancelled;

private:
    EventListenerTouchAllAtOnce() : EventListener(Type::TOUCH_ALL_AT_ONCE, "__cc_touch_all_at_once") {}
};

}  // namespace engine
