#pragma once

#include <string>
#include <unordered_map>

#include "base/RefPtr.h"
#include "scene/Component.h"

namespace engine {

/// A node's components by name.
class ComponentContainer {
public:
    explicit ComponentContainer(Node* owner) : _owner(owner) {}

    Component* get(const std::string& name) const;
    /// False when the name is taken.
    bool add(Component* component);
    bool remove(const std::string& name);
    bool remove(Component* component) { return component && remove(component->getName()); }
    void removeAll();
    void visit(float dt);
    void onEnter();
    void onExit();
    bool isEmpty() const { return _components.empty(); }

private:
    std::unordered_map<std::string, RefPtr<Component>> _components;
    Node* _owner;
};

}  // namespace engine
