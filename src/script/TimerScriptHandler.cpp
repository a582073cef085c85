#include "script/TimerScriptHandler.h"

#include "base/RefPtr.h"
#include "base/Scheduler.h"
#include "script/PyOwned.h"
#include "script/PyWrapper.h"
#include "script/PythonHold.h"

namespace engine {

void TimerScriptHandler::trigger(float time) {
    if (!_callback) return;
    const PythonHold hold;
    const PyOwned wrapper = PyOwned::share(static_cast<Ref*>(_target)->getPythonObject());
    bool goOn = false;
    if (wrapper) {
        _inTrigger = true;
        _callback.call(goOn, "(Of)", wrapper.get(), time);
        _inTrigger = false;
    }
    if (!goOn || _releaseRequested) cancel();
}

void TimerScriptHandler::cancel() {
    const RefPtr<TimerScriptHandler> alive(this);
    Timer::cancel();
    const PythonHold hold;
    while (PyObject* wrapper = getPythonObject()) PyWrapper::from(wrapper)->unlink();
}

void TimerScriptHandler::release() {
    if (dropReference()) delete this;
}

void TimerScriptHandler::scriptRelease() {
    if (_inTrigger) {
        _releaseRequested = true;
    } else {
        cancel();
    }
}

static TimerScriptHandler* findHandler(const ScriptCallback& callback, Ref* target) {
    return Scheduler::getMain()->findTimer<TimerScriptHandler>(target, [&](const TimerScriptHandler& handler) {
        return !handler.isReleaseRequested() && handler.getCallback() == callback;
    });
}

TimerScriptHandler* scheduleScriptHandler(const ScriptCallback& callback, Ref* target, float interval, uint32_t repeat,
                                          float delay, bool paused) {
    if (auto* handler = findHandler(callback, target)) {
        handler->setInterval(interval);
        return handler;
    }
    auto* handler = new TimerScriptHandler(callback);
    handler->setupTimerWithInterval(interval, repeat, delay);
    Scheduler::getMain()->addTimer(RefPtr<Timer>::adopt(handler), target, paused);
    return handler;
}

bool isScriptHandlerScheduled(const ScriptCallback& callback, Ref* target) {
    return findHandler(callback, target);
}

void unscheduleScriptHandler(const ScriptCallback& callback, Ref* target) {
    if (auto* handler = findHandler(callback, target)) Scheduler::getMain()->removeTimer(handler);
}

}  // namespace engine
