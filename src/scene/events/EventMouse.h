#pragma once

#include "math/Vec2.h"
#include "scene/events/Event.h"

namespace engine {

/// The mouse moved, a button went down or up, or the wheel turned.
class EventMouse : public Event {
public:
    enum class MouseEventType { NONE, DOWN, UP, MOVE, SCROLL };

    explicit EventMouse(MouseEventType type) : Event(Type::MOUSE), _mouseEventType(type) {}

    MouseEventType getMouseEventType() const { return _mouseEventType; }
    /// 0 left, 1 right, 2 middle, more for further buttons; -1 for none.
    int getMouseButton() const { return _mouseButton; }
    void setMouseButton(int button) { _mouseButton = button; }
    float getScrollX() const { return _scroll.x; }
    float getScrollY() const { return _scroll.y; }
    void setScrollData(float x, float y) { _scroll = {x, y}; }
    float getCursorX() const { return _point.x; }
    float getCursorY() const { return _point.y; }
    void setCursorPosition(float x, float y);

    Vec2 getLocationInView() const { return _point; }
    Vec2 getPreviousLocationInView() const { return _previousPoint; }
    Vec2 getStartLocationInView() const { return _startPoint; }
    // Through Director::convertToGL.
    Vec2 getLocation() const;
    Vec2 getPreviousLocation() const;
    Vec2 getStartLocation() const;
    Vec2 getDelta() const;

private:
    MouseEventType _mouseEventType;
    int _mouseButton = -1;
    Vec2 _scroll;
    bool _startPointCaptured = false;
    Vec2 _startPoint;
    Vec2 _point;
    Vec2 _previousPoint;
};

}  // namespace engine
