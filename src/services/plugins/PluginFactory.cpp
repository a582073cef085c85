#include "services/plugins/PluginFactory.h"

#include "services/plugins/PluginAnalytics.h"
#include "services/plugins/PluginIAP.h"
#include "services/plugins/PluginShare.h"

namespace engine::plugin {

static PluginProtocol* makePluginFor(const PluginAdapter& adapter) {
    if (adapter.conforms(PluginShare::contract)) return new PluginShare;
    if (adapter.conforms(PluginAnalytics::contract)) return new PluginAnalytics;
    if (adapter.conforms(PluginIAP::contract)) return new PluginIAP;
    return nullptr;
}

RefPtr<PluginProtocol> PluginFactory::createPlugin(const std::string& name) {
    std::unique_ptr<PluginAdapter> adapter = name.empty() ? nullptr : PluginAdapter::create(name);
    if (!adapter) return nullptr;
    const auto plugin = RefPtr<PluginProtocol>::adopt(makePluginFor(*adapter));
    if (plugin) {
        plugin->bind(std::move(adapter), name);
    } else {
        PluginAdapter::log("Plugin %s not implements a right protocol", name.c_str());
    }
    return plugin;
}

}  // namespace engine::plugin
