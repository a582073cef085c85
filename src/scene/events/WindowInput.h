#pragma once

#include "platform/WindowListener.h"

namespace engine {

/// Brings what happens at the window to the scene: touches, mouse and keyboard events, typed text, the scripts' key
/// hooks, and a viewport that follows the window.
class WindowInput : public WindowListener {
public:
    /// Makes it the window's listener.
    static void install();

    bool isGameWindowOpen() const override;
    Data readIcon(const std::string& path, int& width, int& height) const override;

    void onMouseButton(int button, bool pressed, Vec2 point) override;
    void onMouseMove(Vec2 point, int button) override;
    void onMouseScroll(Vec2 offset, Vec2 point) override;
    bool hearsKeys() const override;
    void onKey(KeyCode key, bool pressed) override;
    void onControlKey(KeyCode key, bool repeated) override;
    void onCharacter(char32_t character) override;

    void onDesignResolutionChanged() override;
    void onDefaultViewportChanged(float left, float bottom, float width, float height) override;
    void onWindowMoved() override;
    void onWindowResized() override;
    void onWindowFocused(bool focused) override;
    void onWindowIconified(bool iconified) override;

private:
    /// A button is down that went down over the window.
    bool _captured = false;
};

}  // namespace engine
