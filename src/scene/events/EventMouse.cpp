#include "scene/events/EventMouse.h"

#include "scene/Director.h"

namespace engine {

void EventMouse::setCursorPosition(float x, float y) {
    _previousPoint = _point;
    _point = {x, y};
    if (_startPointCaptured) return;
    _startPoint = _point;
    _startPointCaptured = true;
}

Vec2 EventMouse::getLocation() const {
    return Director::getInstance()->convertToGL(_point);
}
Vec2 EventMouse::getPreviousLocation() const {
    return Director::getInstance()->convertToGL(_previousPoint);
}
Vec2 EventMouse::getStartLocation() const {
    return Director::getInstance()->convertToGL(_startPoint);
}
Vec2 EventMouse::getDelta() const {
    return getLocation() - getPreviousLocation();
}

}  // namespace engine
