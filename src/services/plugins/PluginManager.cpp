#include "services/plugins/PluginManager.h"

#include "scene/Director.h"
#include "services/plugins/PluginFactory.h"

namespace engine::plugin {

PluginManager::PluginManager() {
    Director::addResetStep(ResetStep::PLUGINS, end);
}

PluginManager* PluginManager::getInstance() {
    static auto* const instance = new PluginManager;
    return instance;
}

PluginProtocol* PluginManager::loadPlugin(const std::string& name) {
    RefPtr<PluginProtocol>& plugin = _plugins[name];
    if (!plugin) plugin = PluginFactory::createPlugin(name);
    return plugin;
}

}  // namespace engine::plugin
