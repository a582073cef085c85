#include "scene/ComponentContainer.h"

#include <vector>

#include "scene/Node.h"

namespace engine {

Component* ComponentContainer::get(const std::string& name) const {
    const auto found = _components.find(name);
    return found == _components.end() ? nullptr : found->second.get();
}

bool ComponentContainer::add(Component* component) {
    if (!component || !_components.emplace(component->getName(), component).second) return false;
    component->setOwner(_owner);
    component->onAdd();
    return true;
}

static void letGo(Component& component) {
    component.onRemove();
    component.setOwner(nullptr);
}

bool ComponentContainer::remove(const std::string& name) {
    const auto found = _components.find(name);
    if (found == _components.end()) return false;
    const RefPtr<Component> component = found->second;
    _components.erase(found);
    letGo(*component);
    return true;
}

void ComponentContainer::removeAll() {
    if (_components.empty()) return;
    const auto components = std::move(_components);
    _components.clear();
    for (auto& [name, component] : components) letGo(*component);
    _owner->unscheduleUpdate();
}

void ComponentContainer::visit(float dt) {
    const RefPtr<Node> owner = _owner;
    // A copy: a component may remove itself or another.
    std::vector<RefPtr<Component>> components;
    for (auto& [name, component] : _components) components.push_back(component);
    for (auto& component : components) {
        if (component->getOwner() == _owner) component->update(dt);
    }
}

void ComponentContainer::onEnter() {
    for (auto& [name, component] : _components) component->onEnter();
}

void ComponentContainer::onExit() {
    for (auto& [name, component] : _components) component->onExit();
}

}  // namespace engine
