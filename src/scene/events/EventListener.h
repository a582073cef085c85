#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"
#include "script/ScriptCallback.h"

namespace engine {

class Event;
class Node;

/// Waits for the events of one listener ID. The dispatcher orders listeners by their node or by a fixed priority.
class EventListener : public Ref {
public:
    /// Scripts pass the number.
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
    /// Has the engine's callbacks, not the script's. Null for kinds that can't be copied.
    virtual EventListener* clone() const = 0;
    /// A script hears the events in place of the engine's callbacks. Null and what can't be called take that back.
    void setPyCallback(PyObject* callable) { _script = ScriptCallback(callable); }

    void setEnabled(bool enabled) { _isEnabled = enabled; }
    bool isEnabled() const { return _isEnabled; }
    bool isRegistered() const { return _isRegistered; }
    bool isPaused() const { return _paused; }
    Type getType() const { return _type; }
    const std::string& getListenerID() const { return _listenerID; }
    int getFixedPriority() const { return _fixedPriority; }
    Node* getAssociatedNode() const { return _node; }

    /// What the script gave goes with the last reference, not only when the frame ends.
    void release() override;

protected:
    friend class EventDispatcher;

    EventListener(Type type, std::string listenerID) : _type(type), _listenerID(std::move(listenerID)) {}
    /// For clones.
    EventListener(const EventListener& other) : EventListener(other._type, other._listenerID) {}

    /// Touches come another way.
    virtual void onEvent(Event*) {}

    ScriptCallback _script;

private:
    const Type _type;
    const std::string _listenerID;
    int _fixedPriority = 0;  // 0: ordered by the scene graph.
    Node* _node = nullptr;   // Removes its listeners before it dies.
    bool _isRegistered = false;
    bool _paused = true;
    bool _isEnabled = true;
};

}  // namespace engine
