#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"

namespace engine {

class Event;
class Node;

/// Waits for the events of one listener ID. The dispatcher orders listeners by their node or by a fixed priority.
class EventListener : public Ref {
public:
    enum class Type {
        TOUCH_ONE_BY_ONE = 1,
        TOUCH_ALL_AT_ONCE,
        KEYBOARD,
        MOUSE,
        ACCELERATION,
        FOCUS,
        GAME_CONTROLLER,
        CUSTOM,
        GYRO
    };

    /// Whether the listener has something to call; only then it can be registered.
    virtual bool checkAvailable() const = 0;
    virtual EventListener* clone() const = 0;

    void setEnabled(bool enabled) { _isEnabled = enabled; }
    bool isEnabled() const { return _isEnabled; }
    bool isRegistered() const { return _isRegistered; }
    bool isPaused() const { return _paused; }
    Type getType() const { return _type; }
    const std::string& getListenerID() const { return _listenerID; }
    int getFixedPriority() const { return _fixedPriority; }
    Node* getAssociatedNode() const { return _node; }

protected:
    friend class EventDispatcher;

    bool init(Type type, const std::string& listenerID, std::function<void(Event*)> onEvent);

    std::function<void(Event*)> _onEvent;
    Type _type = Type::CUSTOM;
    std::string _listenerID;
    int _fixedPriority = 0;  // 0: ordered by the scene graph.
    Node* _node = nullptr;   // Removes its listeners before it dies.
    bool _isRegistered = false;
    bool _paused = true;
    bool _isEnabled = true;
};

}  // namespace engine
