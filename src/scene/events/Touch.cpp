#include "scene/events/Touch.h"

#include "scene/Director.h"

namespace engine {

Vec2 Touch::getLocation() const {
    return Director::getInstance()->convertToGL(_point);
}
Vec2 Touch::getPreviousLocation() const {
    return Director::getInstance()->convertToGL(_previousPoint);
}
Vec2 Touch::getStartLocation() const {
    return Director::getInstance()->convertToGL(_startPoint);
}
Vec2 Touch::getDelta() const {
    return getLocation() - getPreviousLocation();
}

void Touch::setTouchInfo(int id, float x, float y, float force, float maxForce) {
    _id = id;
    _previousPoint = _point;
    _point = {x, y};
    _currentForce = force;
    _maxForce = maxForce;
    if (_startPointCaptured) return;
    _startPoint = _previousPoint = _point;
    _startPointCaptured = true;
}

}  // namespace engine
