#pragma once

#include "services/plugins/PluginProtocol.h"

namespace engine::plugin {

/// Pairs a new adapter with the kind of plug-in whose contract it keeps.
class PluginFactory {
public:
    /// Null when there is no such class, or it keeps no contract.
    static RefPtr<PluginProtocol> createPlugin(const std::string& name);
};

}  // namespace engine::plugin
