#include "actions/Follow.h"

#include <algorithm>

#include "base/autoreleased.h"
#include "scene/Director.h"
#include "scene/Node.h"

namespace engine {

Follow* Follow::create(Node* followed, const Rect& rect) {
    if (!followed) return nullptr;
    return autoreleased(new Follow(followed, rect));
}

/// Where the layer may stand along one side: between showing its end and showing its start.
static void setLimits(float origin, float length, float screen, float& lowest, float& highest) {
    lowest = screen - (origin + length);
    highest = -origin;
    if (highest < lowest) lowest = highest = (lowest + highest) / 2;
}

Follow::Follow(Node* followed, const Rect& rect) : _followed(followed), _rect(rect), _boundarySet(!rect.equals({})) {
    const Size& screen = Director::getInstance()->getWinSize();
    _halfScreen = Vec2(screen.width, screen.height) * 0.5f;
    if (!_boundarySet) return;
    setLimits(rect.origin.x, rect.size.width, screen.width, _lowest.x, _highest.x);
    setLimits(rect.origin.y, rect.size.height, screen.height, _lowest.y, _highest.y);
    _boundaryFullyCovered = _lowest == _highest;
}

bool Follow::isDone() const {
    return !_followed->isRunning();
}

void Follow::step(float) {
    if (_boundaryFullyCovered) return;
    Vec2 position = _halfScreen - _followed->getPosition();
    if (_boundarySet) {
        position = {std::clamp(position.x, _lowest.x, _highest.x), std::clamp(position.y, _lowest.y, _highest.y)};
    }
    _target->setPosition(position);
}

}  // namespace engine
