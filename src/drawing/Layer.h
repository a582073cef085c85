#pragma once

#include "platform/KeyCode.h"
#include "scene/Node.h"

namespace engine {

struct Acceleration;

/// A node as large as the window. It can listen to keys and to the accelerometer.
class Layer : public Node {
public:
    static Layer* create();
    bool init() override;
    std::string getDescription() const override;

    void setKeyboardEnabled(bool enabled);
    bool isKeyboardEnabled() const { return _keyboardListener != nullptr; }
    void setKeypadEnabled(bool enabled) { setKeyboardEnabled(enabled); }
    bool isKeypadEnabled() const { return isKeyboardEnabled(); }
    virtual void onKeyPressed(KeyCode, Event*) {}
    /// Scripts hear of some keys, through "OnKeypad".
    virtual void onKeyReleased(KeyCode key, Event* event);

    void setAccelerometerEnabled(bool enabled);
    bool isAccelerometerEnabled() const { return _accelerationListener != nullptr; }
    /// In seconds.
    void setAccelerometerInterval(double interval);
    /// Scripts hear of it through "OnAcceleration".
    virtual void onAcceleration(Acceleration* acceleration, Event* event);

protected:
    Layer();
    ~Layer() override;

private:
    void removeListener(RefPtr<EventListener>& listener);

    RefPtr<EventListener> _keyboardListener;
    RefPtr<EventListener> _accelerationListener;
};

}  // namespace engine
