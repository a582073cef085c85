#include <GLFW/glfw3.h>

#include <array>

#include "platform/GamepadSource.h"

namespace engine {

namespace {

struct Button {
    int glfwButton;
    int key;
};
constexpr Button buttons[] = {
    {GLFW_GAMEPAD_BUTTON_A, ControllerKey::BUTTON_A},
    {GLFW_GAMEPAD_BUTTON_B, ControllerKey::BUTTON_B},
    {GLFW_GAMEPAD_BUTTON_X, ControllerKey::BUTTON_X},
    {GLFW_GAMEPAD_BUTTON_Y, ControllerKey::BUTTON_Y},
    {GLFW_GAMEPAD_BUTTON_DPAD_UP, ControllerKey::DPAD_UP},
    {GLFW_GAMEPAD_BUTTON_DPAD_DOWN, ControllerKey::DPAD_DOWN},
    {GLFW_GAMEPAD_BUTTON_DPAD_LEFT, ControllerKey::DPAD_LEFT},
    {GLFW_GAMEPAD_BUTTON_DPAD_RIGHT, ControllerKey::DPAD_RIGHT},
    {GLFW_GAMEPAD_BUTTON_LEFT_BUMPER, ControllerKey::LEFT_SHOULDER},
    {GLFW_GAMEPAD_BUTTON_RIGHT_BUMPER, ControllerKey::RIGHT_SHOULDER},
};
/// By GLFW's number. It rests its triggers at -1.
constexpr int axes[] = {ControllerKey::LEFT_STICK_X,  ControllerKey::LEFT_STICK_Y, ControllerKey::RIGHT_STICK_X,
                        ControllerKey::RIGHT_STICK_Y, ControllerKey::LEFT_TRIGGER, ControllerKey::RIGHT_TRIGGER};
constexpr GLFWgamepadstate atRest = {{}, {0, 0, 0, 0, -1, -1}};

class GlfwGamepads : public GamepadSource {
public:
    // Wireless pads are paired by the desktop.
    void start() override {}
    void stop() override {}

    void poll(GamepadListener& listener) override {
        for (int pad = 0; pad <= GLFW_JOYSTICK_LAST; ++pad) {
            GLFWgamepadstate now;
            if (glfwGetGamepadState(pad, &now)) {
                update(listener, pad, now);
            } else if (_pads[pad].connected) {
                _pads[pad].connected = false;
                listener.onGamepadDisconnected(pad);
            }
        }
    }

private:
    struct Pad {
        bool connected = false;
        GLFWgamepadstate state;
    };

    void update(GamepadListener& listener, int number, const GLFWgamepadstate& now) {
        Pad& pad = _pads[number];
        if (!pad.connected) {
            pad = {true, atRest};
            const char* name = glfwGetGamepadName(number);
            listener.onGamepadConnected(number, name ? name : "");
        }
        const GLFWgamepadstate before = pad.state;
        pad.state = now;
        for (const Button& button : buttons) {
            const bool pressed = now.buttons[button.glfwButton] == GLFW_PRESS;
            if (now.buttons[button.glfwButton] == before.buttons[button.glfwButton]) continue;
            listener.onGamepadButton(number, button.key, pressed, pressed ? 1 : 0, false);
        }
        for (int axis = 0; axis <= GLFW_GAMEPAD_AXIS_LAST; ++axis) {
            const float value = now.axes[axis];
            if (value == before.axes[axis]) continue;
            const bool isTrigger = axis >= GLFW_GAMEPAD_AXIS_LEFT_TRIGGER;
            listener.onGamepadAxis(number, axes[axis], isTrigger ? (value + 1) / 2 : value, true);
        }
        const int start = GLFW_GAMEPAD_BUTTON_START;
        if (now.buttons[start] && !before.buttons[start]) listener.onGamepadPause(number);
    }

    std::array<Pad, GLFW_JOYSTICK_LAST + 1> _pads;
};

}  // namespace

std::unique_ptr<GamepadSource> GamepadSource::create() {
    return std::make_unique<GlfwGamepads>();
}

}  // namespace engine
