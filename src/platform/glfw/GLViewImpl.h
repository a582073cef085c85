#pragma once

#include <bitset>
#include <chrono>
#include <optional>

#include "platform/GLView.h"
#include "platform/glfw/inputMethod.h"

struct GLFWwindow;
struct GLFWmonitor;
struct GLFWvidmode;

namespace engine {

/// The game's window and GL context, by GLFW.
class GLViewImpl : public GLView {
public:
    static GLViewImpl* create(const std::string& name, bool resizable = false);
    static GLViewImpl* createWithRect(const std::string& name, const Rect& rect, bool resizable, float zoom);
    /// On the primary monitor as it is set.
    static GLViewImpl* createWithFullScreen(const std::string& name);
    static GLViewImpl* createWithFullScreen(const std::string& name, const GLFWvidmode& mode, GLFWmonitor* monitor);
    ~GLViewImpl() override;

    void end() override;
    bool isOpenGLReady() const override { return _window && !_ended; }
    void swapBuffers() override;
    bool windowShouldClose() const override;
    void pollEvents() override;
    void setCursorVisible(bool visible) override;
    void setCursorRevealed(bool revealed) override;
    bool setIcon(const std::string& path) override;
    std::string getClipboardText() const override;
    void setClipboardText(const std::string& text) override;
    void setViewName(const std::string& name) override;

    void setFrameSize(float width, float height) override;
    void setFrameZoomFactor(float zoom) override;
    float getFrameZoomFactor() const override { return _frameZoomFactor; }
    int getRetinaFactor() const override { return _retinaFactor; }
    /// On a high-density screen: draw with the screen's own pixels, or larger with the pixels of an ordinary one.
    void enableRetina(bool enabled);

    bool isFullscreen() const { return _monitor != nullptr; }
    void setFullscreen();
    void setFullscreen(int monitorIndex);
    void setFullscreen(const GLFWvidmode& mode, GLFWmonitor* monitor);
    void setWindowed(int width, int height);
    static int getMonitorCount();
    /// Of the monitor the game is shown on.
    Size getMonitorSize() const;

    /// Draws nothing and tells what GL thinks of it: 0 when all is well.
    unsigned getInitOpengGLStatus();

private:
    using Clock = std::chrono::steady_clock;

    GLViewImpl();
    static GLViewImpl* finish(GLViewImpl* view, const std::string& name, const Rect& rect, bool resizable, float zoom);
    bool initWithRect(const std::string& name, Rect rect, bool resizable, float zoom);
    void openWindow(int width, int height, bool resizable);
    void installCallbacks();
    /// Makes the window as large as the frame size says on the present screen.
    void updateFrameSize();
    /// Window units per frame point: on a high-density screen a window unit is two pixels.
    float windowScale() const;

    inputMethod::Caret findCaret() const;
    void updateCursor();
    void onMouseButton(int button, int action);
    void onMouseMove(double x, double y);
    void onMouseScroll(double x, double y);
    void onCharacter(unsigned character);
    /// `place` is the key's own number on the keyboard.
    void onKey(int key, int place, int action, int modifiers);
    void onFramebufferSize();
    void onWindowSize();
    void onClose();

    static constexpr int keyCount = 349;  // GLFW_KEY_LAST + 1

    GLFWwindow* _window = nullptr;
    GLFWmonitor* _monitor = nullptr;
    float _frameZoomFactor = 1;
    int _retinaFactor = 1;
    bool _retinaEnabled = false;
    bool _inRetinaMonitor = false;
    bool _ended = false;
    bool _framebufferNoticeQueued = false;
    bool _focused = true;
    std::optional<Clock::time_point> _sizeAskedFor;
    Vec2 _mouse;
    bool _cursorVisible = true;
    bool _cursorRevealed = false;
    /// Keys whose press the game has seen, so that it sees their release too and no other.
    std::bitset<keyCount> _pressedKeys;
};

}  // namespace engine
