#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <vector>

#include "base/RefPtr.h"
#include "math/Vec2.h"
#include "scene/events/EventTouch.h"
#include "scene/events/Touch.h"
#include "script/ScriptCallback.h"

namespace engine {

/// Turns contacts with the window into touches and their events. Contacts come from the mouse (as number 0), from
/// scripts that play the player, and from the debug console. A script may filter them.
class TouchInput {
public:
    static constexpr int maxTouches = 15;

    /// What a device reports of one finger or button, in frame points from the window's top-left corner.
    struct Contact {
        intptr_t id = 0;
        Vec2 point;
        /// 0 touch or left button, 1 right button, 2 middle button.
        uint8_t mode = 0;
        float force = 0;
        float maxForce = 0;
    };

    static TouchInput* getInstance();

    void handleTouchesBegin(std::initializer_list<Contact> contacts);
    void handleTouchesMove(std::initializer_list<Contact> contacts);
    void handleTouchesEnd(std::initializer_list<Contact> contacts);
    void handleTouchesCancel(std::initializer_list<Contact> contacts);

    /// A touch made by a script, at a point in GL coordinates. Type 0 begins it, 1 moves it, 2 ends it, any other
    /// cancels it. The index is the touch's number, 0 to 14.
    void sendSimulateTouchEvent(int type, int index, float x, float y);
    /// The device's touches, without those made by scripts.
    std::vector<Touch*> getAllTouches() const;

    /// The filter is asked (event code, touch, x, y) and answers 0 to hide the event from the game; null takes it away.
    void setTouchFilterCallback(PyObject* callable);
    /// The same with force and maximum force after the point. Its answer counts when there are both.
    void setTouchForceFilterCallback(PyObject* callable);

private:
    /// A touch lives in the slot of its number from its begin to its end.
    struct Slot {
        RefPtr<Touch> touch;
        intptr_t contactId = 0;
        bool simulated = false;
    };

    TouchInput();
    Slot* findSlot(intptr_t contactId);
    Touch* begin(int number, const Contact& contact, bool simulated);
    void finish(std::initializer_list<Contact> contacts, EventTouch::EventCode code);
    bool passesFilters(EventTouch::EventCode code, int number, Vec2 point, const Contact& contact) const;

    std::array<Slot, maxTouches> _slots;
    ScriptCallback _filter;
    ScriptCallback _forceFilter;
};

}  // namespace engine
