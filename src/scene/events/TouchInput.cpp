#include "scene/events/TouchInput.h"

#include <algorithm>

#include "base/log.h"
#include "platform/GLView.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "script/py.h"

namespace engine {

using EventCode = EventTouch::EventCode;

static constexpr uint8_t simulatedMode = 3;

TouchInput* TouchInput::getInstance() {
    static TouchInput* input = new TouchInput;
    return input;
}

TouchInput::TouchInput() {
    Director::addResetStep(ResetStep::SCRIPTS, [this] { _filter = _forceFilter = ScriptCallback(); });
}

/// From frame points to design units.
static Vec2 toViewPoint(Vec2 point) {
    const GLView* view = Director::getInstance()->getOpenGLView();
    if (!view) return point;
    const Vec2 inViewPort = point - view->getViewPortRect().origin;
    return {inViewPort.x / view->getScaleX(), inViewPort.y / view->getScaleY()};
}

/// Held until all have heard: a filter or a listener may end a touch meanwhile.
using Touches = std::vector<RefPtr<Touch>>;

static void dispatch(EventCode code, const Touches& touches) {
    if (touches.empty()) return;
    EventTouch event(code, {touches.begin(), touches.end()});
    Director::getInstance()->getEventDispatcher()->dispatchEvent(&event);
}

TouchInput::Slot* TouchInput::findSlot(intptr_t contactId) {
    for (Slot& slot : _slots) {
        if (slot.touch && slot.contactId == contactId) return &slot;
    }
    return nullptr;
}

bool TouchInput::passesFilters(EventCode code, int number, Vec2 point, const Contact& contact) const {
    int pass = 1;
    const int event = static_cast<int>(code);
    if (_filter) _filter.call(pass, "(iiff)", event, number, point.x, point.y);
    if (_forceFilter) {
        _forceFilter.call(pass, "(iiffff)", event, number, point.x, point.y, contact.force, contact.maxForce);
    }
    return pass != 0;
}

Touch* TouchInput::begin(int number, const Contact& contact, bool simulated) {
    const Vec2 point = toViewPoint(contact.point);
    if (!passesFilters(EventCode::BEGAN, number, point, contact)) return nullptr;
    // The filter may have played a touch of its own.
    if (_slots[number].touch) return nullptr;
    const RefPtr<Touch> touch = RefPtr<Touch>::adopt(new Touch);
    touch->setTouchInfo(number, point.x, point.y);
    touch->setMode(simulated ? simulatedMode : contact.mode);
    _slots[number] = {touch, contact.id, simulated};
    return touch;
}

void TouchInput::handleTouchesBegin(std::initializer_list<Contact> contacts) {
    Touches touches;
    for (const Contact& contact : contacts) {
        if (findSlot(contact.id)) continue;
        const auto free = std::find_if(_slots.begin(), _slots.end(), [](const Slot& slot) { return !slot.touch; });
        if (free == _slots.end()) break;
        if (Touch* touch = begin(static_cast<int>(free - _slots.begin()), contact, false)) touches.push_back(touch);
    }
    dispatch(EventCode::BEGAN, touches);
}

void TouchInput::handleTouchesMove(std::initializer_list<Contact> contacts) {
    Touches touches;
    for (const Contact& contact : contacts) {
        const Slot* slot = findSlot(contact.id);
        if (!slot) continue;
        const RefPtr<Touch> touch = slot->touch;
        const Vec2 point = toViewPoint(contact.point);
        if (!passesFilters(EventCode::MOVED, touch->getID(), point, contact)) continue;
        touch->setTouchInfo(touch->getID(), point.x, point.y, contact.force, contact.maxForce);
        touches.push_back(touch);
    }
    dispatch(EventCode::MOVED, touches);
}

void TouchInput::handleTouchesEnd(std::initializer_list<Contact> contacts) {
    finish(contacts, EventCode::ENDED);
}
void TouchInput::handleTouchesCancel(std::initializer_list<Contact> contacts) {
    finish(contacts, EventCode::CANCELLED);
}

void TouchInput::finish(std::initializer_list<Contact> contacts, EventCode code) {
    Touches touches;
    for (const Contact& contact : contacts) {
        Slot* slot = findSlot(contact.id);
        if (!slot) continue;
        const RefPtr<Touch> touch = slot->touch;
        *slot = {};
        const Vec2 point = toViewPoint(contact.point);
        // The filters hear of the end but can't prevent it: the finger is gone.
        passesFilters(EventCode::ENDED, touch->getID(), point, {contact.id, contact.point});
        touch->setTouchInfo(touch->getID(), point.x, point.y);
        touches.push_back(touch);
    }
    dispatch(code, touches);
}

void TouchInput::sendSimulateTouchEvent(int type, int index, float x, float y) {
    if (index < 0 || index >= maxTouches) return;
    Contact contact{index, Director::getInstance()->convertToUI({x, y})};
    if (const GLView* view = Director::getInstance()->getOpenGLView()) {
        const Vec2 origin = view->getViewPortRect().origin;
        contact.point = {contact.point.x * view->getScaleX() + origin.x,
                         contact.point.y * view->getScaleY() + origin.y};
    }
    if (type == 0) {
        if (findSlot(index) || _slots[index].touch) return;
        if (Touch* touch = begin(index, contact, true)) dispatch(EventCode::BEGAN, {touch});
    } else if (type == 1) {
        handleTouchesMove({contact});
    } else {
        finish({contact}, type == 2 ? EventCode::ENDED : EventCode::CANCELLED);
    }
}

std::vector<Touch*> TouchInput::getAllTouches() const {
    std::vector<Touch*> touches;
    for (const Slot& slot : _slots) {
        if (slot.touch && !slot.simulated) touches.push_back(slot.touch);
    }
    return touches;
}

static ScriptCallback filterOf(PyObject* callable, const char* setter) {
    ScriptCallback filter(callable);
    if (callable && callable != Py_None && !filter) logError("ERROR:%s need pass global function!", setter);
    return filter;
}
void TouchInput::setTouchFilterCallback(PyObject* callable) {
    _filter = filterOf(callable, "SetTouchFilterCallback");
}
void TouchInput::setTouchForceFilterCallback(PyObject* callable) {
    _forceFilter = filterOf(callable, "SetTouchForceFilterCallback");
}

}  // namespace engine
