#pragma once

#include <string>

#include "base/Data.h"
#include "math/Vec2.h"
#include "platform/KeyCode.h"

namespace engine {

/// What the window tells the engine, and the little it asks of it. The scene fills this in, so that the window
/// knows neither scenes nor scripts. All calls come on the main thread, input from within GLView::pollEvents().
/// Points are frame points from the window's top-left corner.
class WindowListener {
public:
    virtual ~WindowListener() = default;

    /// The game has a window that it is shown in.
    virtual bool isGameWindowOpen() const { return false; }
    /// RGBA pixels of a picture, empty when it can't be read.
    virtual Data readIcon(const std::string& /*path*/, int& /*width*/, int& /*height*/) const { return {}; }

    /// Button 0 is the left one, 1 the right one, 2 the middle one.
    virtual void onMouseButton(int /*button*/, bool /*pressed*/, Vec2 /*point*/) {}
    /// `button` is the lowest one held down, or -1.
    virtual void onMouseMove(Vec2 /*point*/, int /*button*/) {}
    virtual void onMouseScroll(Vec2 /*offset*/, Vec2 /*point*/) {}
    /// Somebody listens to keys. The closing button is one of them.
    virtual bool hearsKeys() const { return true; }
    /// A held key comes once.
    virtual void onKey(KeyCode /*key*/, bool /*pressed*/) {}
    /// A key that steers text input rather than giving a letter, again and again while it is held.
    virtual void onControlKey(KeyCode /*key*/, bool /*repeated*/) {}
    /// Typed text, one character at a time.
    virtual void onCharacter(char32_t /*character*/) {}

    virtual void onDesignResolutionChanged() {}
    virtual void onDefaultViewportChanged(float /*left*/, float /*bottom*/, float /*width*/, float /*height*/) {}
    virtual void onWindowMoved() {}
    virtual void onWindowResized() {}
    virtual void onWindowFocused(bool /*focused*/) {}
    virtual void onWindowIconified(bool /*iconified*/) {}
};

/// Never null: a listener that does nothing until somebody sets one.
WindowListener& windowListener();
void setWindowListener(WindowListener* listener);

}  // namespace engine
