#pragma once

#include <memory>
#include <string>

namespace engine {

/// The buttons and axes of a game controller, by the numbers that scripts know.
namespace ControllerKey {
enum : int {
    LEFT_STICK_X = 1000,
    LEFT_STICK_Y,
    RIGHT_STICK_X,
    RIGHT_STICK_Y,
    BUTTON_A,
    BUTTON_B,
    BUTTON_X = 1007,
    BUTTON_Y,
    DPAD_UP = 1010,
    DPAD_DOWN,
    DPAD_LEFT,
    DPAD_RIGHT,
    LEFT_SHOULDER = 1015,
    RIGHT_SHOULDER,
    LEFT_TRIGGER,
    RIGHT_TRIGGER,
    PAUSE = 1023,
};
}

/// Hears what a source has found. A pad has the same number as long as it is connected.
class GamepadListener {
public:
    virtual ~GamepadListener() = default;
    virtual void onGamepadConnected(int pad, const std::string& name) = 0;
    virtual void onGamepadDisconnected(int pad) = 0;
    virtual void onGamepadButton(int pad, int key, bool pressed, float value, bool analog) = 0;
    /// Sticks go from -1 to 1, up and left being negative; triggers from 0 to 1.
    virtual void onGamepadAxis(int pad, int key, float value, bool analog) = 0;
    virtual void onGamepadPause(int pad) = 0;
};

/// Where game controllers come from.
class GamepadSource {
public:
    /// The controllers of this machine.
    static std::unique_ptr<GamepadSource> create();
    virtual ~GamepadSource() = default;

    // The search for wireless pads that want to pair.
    virtual void start() = 0;
    virtual void stop() = 0;
    /// Tells what has changed since the last poll; the first tells of all that are connected.
    virtual void poll(GamepadListener& listener) = 0;
};

}  // namespace engine
