#pragma once

#include <array>
#include <memory>
#include <string>

namespace engine {

class EventController;
class GamepadSource;

/// A game controller, from its connection to its end: its buttons and axes as they are and as they were before the last
/// change. What happens to it is sent as an EventController. Keys are numbers of ControllerKey.
class Controller {
public:
    struct KeyStatus {
        bool pressed = false;
        float value = 0;
        bool analog = false;
    };

    /// From here on controllers are found, those that are connected already too.
    static void startDiscoveryController();
    /// Ends the search for wireless ones only: who is plugged in later is still heard of.
    static void stopDiscoveryController();
    /// Looks what has happened to them; the Director does so every frame.
    static void pollControllers();
    /// They come from the machine unless another source is given. Those of the last one are forgotten.
    static void setSource(std::unique_ptr<GamepadSource> source);
    static Controller* getControllerByTag(int tag);

    explicit Controller(std::string name) : _deviceName(std::move(name)) {}

    const std::string& getDeviceName() const { return _deviceName; }
    /// Controllers aren't told apart by it: it is always 0.
    int getDeviceId() const { return 0; }
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }
    bool isConnected() const { return _connected; }

    const KeyStatus& getKeyStatus(int key) const { return _status[indexOf(key)]; }
    const KeyStatus& getPreviousKeyStatus(int key) const { return _previousStatus[indexOf(key)]; }

    // The source's side.
    void onConnected();
    void onDisconnected();
    void onButtonEvent(int key, bool pressed, float value, bool analog);
    void onAxisEvent(int key, float value, bool analog);

private:
    static constexpr int firstKey = 1000;
    static constexpr int keyCount = 24;
    /// The place behind the last key stands for all numbers that are none.
    static int indexOf(int key) { return key >= firstKey && key < firstKey + keyCount ? key - firstKey : keyCount; }

    std::string _deviceName;
    int _tag = -1;
    bool _connected = false;
    std::array<KeyStatus, keyCount + 1> _status;
    std::array<KeyStatus, keyCount + 1> _previousStatus;
};

}  // namespace engine
