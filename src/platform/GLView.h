#pragma once

#include <string>

#include "base/Ref.h"
#include "math/Rect.h"
#include "math/Size.h"

namespace engine {

class WindowOverlay;

/// How the design resolution fits into the window. Scripts pass the number.
enum class ResolutionPolicy {
    STRETCH = 0,       ///< fills the window, each side with a scale of its own
    COVER = 1,         ///< fills the window and keeps the shape; what doesn't fit is cut off
    CONTAIN = 2,       ///< shows everything and keeps the shape; borders stay empty
    FIXED_HEIGHT = 3,  ///< keeps the design height; the width follows the window
    FIXED_WIDTH = 4,   ///< keeps the design width; the height follows the window
    UNSET = 5,
};

struct GLContextAttrs {
    int redBits = 8;
    int greenBits = 8;
    int blueBits = 8;
    int alphaBits = 8;
    int depthBits = 24;
    int stencilBits = 8;
};

/// The window the game is shown in: its size, and how the scenes' design resolution lies in it.
class GLView : public Ref {
public:
    /// What the next window asks of its GL context.
    static void setGLContextAttrs(const GLContextAttrs& attributes);
    static const GLContextAttrs& getGLContextAttrs();

    // The window. What drives it is the derived class's business.

    /// Closes the window; its GL context stays current until the view is deleted. Drops the creator's reference.
    virtual void end() = 0;
    virtual bool isOpenGLReady() const = 0;
    virtual void swapBuffers() = 0;
    virtual bool windowShouldClose() const { return false; }
    /// Input and window events reach the WindowListener from in here.
    virtual void pollEvents() {}
    /// A game that draws a cursor of its own hides the machine's over the window.
    virtual void setCursorVisible(bool /*visible*/) {}
    /// Shows a hidden cursor for a dialog, until the mouse next moves over the window.
    virtual void setCursorRevealed(bool /*revealed*/) {}
    /// A picture from the game's files; false when it can't be read.
    virtual bool setIcon(const std::string& /*path*/) { return false; }
    virtual std::string getClipboardText() const { return {}; }
    virtual void setClipboardText(const std::string& /*text*/) {}

    const std::string& getViewName() const { return _viewName; }
    virtual void setViewName(const std::string& name) { _viewName = name; }

    /// The closing button sends key code 200 and the window stays, if there is anybody to hear it.
    void setInterceptWindowClose(bool intercept) { _interceptWindowClose = intercept; }

    /// Weak; who sets it takes it away again.
    void setOverlay(WindowOverlay* overlay) { _overlay = overlay; }
    WindowOverlay* getOverlay() const { return _overlay; }

    // Sizes, in points: neither the screen's density nor the zoom factor show in them.

    const Size& getFrameSize() const { return _frameSize; }
    /// The design resolution becomes the same.
    virtual void setFrameSize(float width, float height);
    /// A new frame size leaves the design resolution alone.
    void setKeepDesignSize(bool keep) { _keepDesignSize = keep; }
    virtual void setFrameZoomFactor(float /*zoom*/) {}
    virtual float getFrameZoomFactor() const { return 1; }
    virtual int getRetinaFactor() const { return 1; }
    virtual Size getFrameSizeInInch() const { return {}; }

    /// The size the scenes are laid out in.
    void setDesignResolutionSize(float width, float height, ResolutionPolicy policy);
    const Size& getDesignResolutionSize() const { return _designResolutionSize; }
    /// As last asked for, before the policy changed a side.
    const Size& getRequestedDesignResolutionSize() const { return _requestedDesignResolutionSize; }
    ResolutionPolicy getResolutionPolicy() const { return _resolutionPolicy; }
    void updateDesignResolutionSize();

    Size getVisibleSize() const;
    Vec2 getVisibleOrigin() const;
    Rect getVisibleRect() const { return {getVisibleOrigin(), getVisibleSize()}; }

    /// Where the design area lies in the frame.
    const Rect& getViewPortRect() const { return _viewPortRect; }
    /// Frame points per design unit.
    float getScaleX() const { return _scaleX; }
    float getScaleY() const { return _scaleY; }

    // In design units.

    void setViewPortInPoints(float x, float y, float width, float height);
    void setScissorInPoints(float x, float y, float width, float height);
    bool isScissorEnabled() const;
    Rect getScissorRect() const;

    /// From design units to frame points from the window's top left corner.
    Vec2 toFrame(const Vec2& point) const;

protected:
    /// The window has another size than asked for. Without a policy the picture stays as large as it is, in the middle.
    void followWindow(const Size& frame);
    /// Frame-buffer pixels per frame point.
    float pixelsPerPoint() const { return static_cast<float>(getRetinaFactor()) * getFrameZoomFactor(); }

    std::string _viewName;
    Size _frameSize;
    bool _interceptWindowClose = false;

private:
    /// From design units to frame-buffer pixels.
    Rect toPixels(float x, float y, float width, float height) const;
    void placeViewPort();

    Size _designResolutionSize;
    Size _requestedDesignResolutionSize;
    Rect _viewPortRect;
    float _scaleX = 1;
    float _scaleY = 1;
    ResolutionPolicy _resolutionPolicy = ResolutionPolicy::UNSET;
    bool _keepDesignSize = false;
    WindowOverlay* _overlay = nullptr;
};

}  // namespace engine
