#include "model/looks/ShaderCodeContainer.h"

#include <unordered_map>

#include "scene/Director.h"

namespace engine {

static std::unordered_map<std::string, RefPtr<ShaderCodeContainer>>& containers() {
    static auto* const all = [] {
        Director::addResetStep(ResetStep::RESOURCES, ClearShaderCodeContainers);
        return new std::unordered_map<std::string, RefPtr<ShaderCodeContainer>>;
    }();
    return *all;
}

void AddShaderCodeContainer(const std::string& key, ShaderCodeContainer* container) {
    containers()[key] = container;
}

ShaderCodeContainer* FindShaderCodeContainer(const std::string& key) {
    const auto found = containers().find(key);
    return found == containers().end() ? nullptr : found->second.get();
}

void ClearShaderCodeContainers() {
    containers().clear();
}

}  // namespace engine
