#include "scene/EventListenerTouch.h"

namespace engine {

EventListenerTouchOneByOne* EventListenerTouchOneByOne::create() {
    auto* listener = new EventListenerTouchOneByOne;
    listener->init(Type::TOUCH_ONE_BY_ONE, "__cc_touch_one_by_one", nullptr);
    listener->autorelease();
    return listener;
}

EventListenerTouchOneByOne* EventListenerTouchOneByOne::clone() const {
    auto* copy = create();
    copy->onTouchBegan = onTouchBegan;
    copy->onTouchMoved = onTouchMoved;
    copy->onTouchEnded = onTouchEnded;
    copy->onTouchCancelled = onTouchCancelled;
    copy->_claimedTouches = _claimedTouches;
    copy->_needSwallow = _needSwallow;
    return copy;
}

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::create() {
    auto* listener = new EventListenerTouchAllAtOnce;
    listener->init(Type::TOUCH_ALL_AT_ONCE, "__cc_touch_all_at_once", nullptr);
    listener->autorelease();
    return listener;
}

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::clone() const {
    auto* copy = create();
    copy->onTouchesBegan = onTouchesBegan;
    copy->onTouchesMoved = onTouchesMoved;
    copy->onTouchesEnded = onTouchesEnded;
    copy->onTouchesCancelled = onTouchesCancelled;
    return copy;
}

}  // namespace engine
