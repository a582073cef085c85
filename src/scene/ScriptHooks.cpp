#include "scene/ScriptHooks.h"

#include <utility>

#include "base/Scheduler.h"
#include "base/log.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventKeyboard.h"
#include "script/py.h"

namespace engine {

namespace {

struct Refusal {
    const char* message;
    bool dropsOldHook = false;
};

constexpr Refusal refusals[ScriptHooks::HOOK_COUNT] = {
    {"Can't call SetAppEnterBackTarget!!"},          {"Can't call SetAppEnterForeTarget!!"},
    {"Can't call SetAppWillTerminateTarget!!"},      {"Can't call SetReceiveMemoryWarningTarget!!"},
    {"Can't call SetAppBackgroundFetchTarget!!"},    {"Can't call setOpenUrlCallbackTarget!!"},
    {"Can't call setFrameOverTimeCallback!!", true}, {"setRemoteNotificationCallback failed!", true},
    {"Can't call setOpenUrlCallbackTarget!!", true}, {"Can't call SetAudioSessionInterruptTarget!!"},
};

}  // namespace

void ScriptHooks::set(Hook hook, PyObject* callable) {
    ScriptCallback callback(callable);
    if (!callback && callable && callable != Py_None) {
        const Refusal& refusal = refusals[hook];
        log("%s", refusal.message);
        if (!refusal.dropsOldHook) return;
    }
    _hooks[hook] = std::move(callback);

    if (hook == TOUCH_SHORTCUT) deliverShortcut();
    if (hook == OPEN_URL && !deliverUrl()) {
        log("openUrl not allow to open this app,close!");
        Director::getInstance()->end();
    }
}

void ScriptHooks::setKeyPressedTarget(PyObject* object) {
    _keyPressed = {object, "OnKeyPressed"};
    _altAndKeyPressed = {object, "OnAltAndKeyPressed"};
    _ctrlAndKeyPressed = {object, "OnCtrlAndKeyPressed"};
}

void ScriptHooks::setMouseScrollTarget(PyObject* object) {
    _mouseScroll = {object, "OnMouseScroll"};
}

void ScriptHooks::clear() {
    _hooks = {};
    _keyPressed = _altAndKeyPressed = _ctrlAndKeyPressed = _mouseScroll = {};
}

static void dispatchKey(KeyCode key) {
    EventKeyboard event(key, true);
    Director::getInstance()->getEventDispatcher()->dispatchEvent(&event);
}

void ScriptHooks::dispatchApplicationEvent(int kind) {
    static constexpr int keys[] = {202, 201, 203, 204, 205, 206, 208};
    if (kind >= 0 && kind < std::ssize(keys)) dispatchKey(static_cast<KeyCode>(keys[kind]));
}

void ScriptHooks::applicationWillTerminate() {
    dispatchKey(KeyCode::WILL_TERMINATE);
    _hooks[WILL_TERMINATE].call("()");
}

bool ScriptHooks::backgroundFetch() {
    bool fetched = false;
    _hooks[BACKGROUND_FETCH].call(fetched, "()");
    return fetched;
}

bool ScriptHooks::openUrl(const std::string& address, const std::string& source) {
    const size_t scheme = address.find("://");
    _pendingUrl = scheme == std::string::npos ? address : address.substr(scheme + 3);
    _pendingUrlSource = source;
    return deliverUrl();
}

/// What waits goes on waiting until there is somebody to take it.
bool ScriptHooks::deliverUrl() {
    bool allowed = true;
    if ((_pendingUrl.empty() && _pendingUrlSource.empty()) || !_hooks[OPEN_URL].isAlive()) return allowed;
    const std::string url = std::exchange(_pendingUrl, {});
    const std::string source = std::exchange(_pendingUrlSource, {});
    _hooks[OPEN_URL].call(allowed, "(ss)", url.c_str(), source.c_str());
    return allowed;
}

void ScriptHooks::onTouchShortcut(const std::string& item) {
    _pendingShortcut = item;
    deliverShortcut();
}

void ScriptHooks::deliverShortcut() {
    if (_pendingShortcut.empty() || !_hooks[TOUCH_SHORTCUT].isAlive()) return;
    const std::string item = std::exchange(_pendingShortcut, {});
    _hooks[TOUCH_SHORTCUT].call("(s)", item.c_str());
}

void ScriptHooks::audioSessionInterrupt(bool interrupted, bool resume) {
    _hooks[AUDIO_SESSION_INTERRUPT].call("(BB)", interrupted, resume);
}

void ScriptHooks::enableFrameOverTimeCheck(bool enabled, float threshold) {
    _checksFrameTime = enabled;
    if (enabled) _frameTimeThreshold = threshold;
}

void ScriptHooks::checkFrameTime(float cost) {
    if (_checksFrameTime && cost > _frameTimeThreshold) _hooks[FRAME_OVER_TIME].call("(f)", cost);
}

void ScriptHooks::savePushToken(const std::string& token, bool success) {
    Scheduler::getMain()->performFunctionInMainThread([=, this] {
        _pushToken = success ? token : std::string();
        _hooks[REMOTE_NOTIFICATION].call("(Bs)", success, token.c_str());
    });
}

}  // namespace engine
