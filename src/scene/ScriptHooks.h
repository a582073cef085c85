#pragma once

#include <array>
#include <string>

#include "script/ScriptCallback.h"

namespace engine {

/// What the game's scripts asked to hear of: the application's life, keys, the wheel, long frames. Each event reaches
/// them with or without the interpreter held; a method whose object has died isn't called any more.
class ScriptHooks {
public:
    enum Hook {
        ENTER_BACKGROUND,
        ENTER_FOREGROUND,
        WILL_TERMINATE,
        MEMORY_WARNING,
        BACKGROUND_FETCH,
        OPEN_URL,
        FRAME_OVER_TIME,
        REMOTE_NOTIFICATION,
        TOUCH_SHORTCUT,
        AUDIO_SESSION_INTERRUPT,
        HOOK_COUNT,
    };

    /// None clears the hook. What can't be called is refused with a log line. An address or a shortcut that came before
    /// its hook is delivered now.
    void set(Hook hook, PyObject* callable);
    /// The object's "OnKeyPressed", "OnAltAndKeyPressed" and "OnCtrlAndKeyPressed" get the key's code.
    void setKeyPressedTarget(PyObject* object);
    /// The object's "OnMouseScroll" gets the way in x and y.
    void setMouseScrollTarget(PyObject* object);
    /// Scripts hear of nothing any more.
    void clear();

    void applicationDidEnterBackground() { _hooks[ENTER_BACKGROUND].call("()"); }
    void applicationWillEnterForeground() { _hooks[ENTER_FOREGROUND].call("()"); }
    void applicationWillTerminate();
    /// Keyboard listeners hear of the application's events, of the kinds 0 to 6, as of pressed keys.
    static void dispatchApplicationEvent(int kind);
    void onMemoryWarning() { _hooks[MEMORY_WARNING].call("(i)", 0); }
    bool backgroundFetch();
    /// May the address open the game? What stands before "://" isn't passed on.
    bool openUrl(const std::string& address, const std::string& source);
    void onTouchShortcut(const std::string& item);
    void audioSessionInterrupt(bool interrupted, bool resume);
    void onKeyPressed(int code) { _keyPressed.call("(i)", code); }
    void onAltAndKeyPressed(int code) { _altAndKeyPressed.call("(i)", code); }
    void onCtrlAndKeyPressed(int code) { _ctrlAndKeyPressed.call("(i)", code); }
    void onMouseScroll(float x, float y) { _mouseScroll.call("(ff)", x, y); }

    /// Seconds; only frames that are measured count, which they are while the statistics are shown.
    void enableFrameOverTimeCheck(bool enabled, float threshold);
    void checkFrameTime(float cost);

    /// Any thread. An empty token is kept when there was no success.
    void savePushToken(const std::string& token, bool success);
    const std::string& getPushToken() const { return _pushToken; }

private:
    bool deliverUrl();
    void deliverShortcut();

    std::array<ScriptCallback, HOOK_COUNT> _hooks;
    ScriptCallback _keyPressed;
    ScriptCallback _altAndKeyPressed;
    ScriptCallback _ctrlAndKeyPressed;
    ScriptCallback _mouseScroll;

    std::string _pendingUrl;
    std::string _pendingUrlSource;
    std::string _pendingShortcut;
    std::string _pushToken;
    float _frameTimeThreshold = 0;
    bool _checksFrameTime = false;
};

}  // namespace engine
