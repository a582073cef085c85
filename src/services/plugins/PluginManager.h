#pragma once

#include <map>

#include "services/plugins/PluginProtocol.h"

namespace engine::plugin {

/// Keeps one plug-in for each name, until the game ends or starts over.
class PluginManager {
public:
    static PluginManager* getInstance();
    /// Lets go of all; one that a script still holds lives on.
    static void end() { getInstance()->_plugins.clear(); }

    /// Null when it can't be made; the next call tries again.
    PluginProtocol* loadPlugin(const std::string& name);
    void unloadPlugin(const std::string& name) { _plugins.erase(name); }

private:
    PluginManager();

    std::map<std::string, RefPtr<PluginProtocol>> _plugins;
};

}  // namespace engine::plugin
