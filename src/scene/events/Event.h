#pragma once

#include "base/Ref.h"

namespace engine {

class Node;

/// Something that happened, on its way through the listeners.
class Event : public Ref {
public:
    enum class Type { TOUCH, KEYBOARD, ACCELERATION, MOUSE, FOCUS, GAME_CONTROLLER, CUSTOM, GYRO };

    explicit Event(Type type) : _type(type) {}

    Type getType() const { return _type; }
    void stopPropagation() { _isStopped = true; }
    bool isStopped() const { return _isStopped; }
    /// The node of the listener being called, or null.
    Node* getCurrentTarget() const { return _currentTarget; }

    // The dispatcher's side.
    void setCurrentTarget(Node* target) { _currentTarget = target; }
    void startDelivery() { _isStopped = false; }

private:
    Type _type;
    bool _isStopped = false;
    Node* _currentTarget = nullptr;
};

}  // namespace engine
