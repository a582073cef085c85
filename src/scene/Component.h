#pragma once

#include <string>

#include "base/Ref.h"

namespace engine {

class Node;

/// Behaviour that plugs into a node under a name. It is updated while its owner's update is scheduled.
class Component : public Ref {
public:
    virtual void setOwner(Node* owner) { _owner = owner; }
    virtual void update(float) {}
    virtual void onEnter() {}
    virtual void onExit() {}
    virtual void onAdd() {}
    virtual void onRemove() {}

    Node* getOwner() const { return _owner; }
    const std::string& getName() const { return _name; }
    void setName(const std::string& name) { _name = name; }

protected:
    Node* _owner = nullptr;  // The container clears it.
    std::string _name;
};

}  // namespace engine
