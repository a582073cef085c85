#pragma once

#include "services/plugins/PluginProtocol.h"

namespace engine::plugin {

/// Tells an outside service what players do.
class PluginAnalytics : public PluginProtocol {
public:
    static constexpr const char* contract = "InterfaceAnalytics";

    PluginAnalytics() : PluginProtocol(contract) {}

    void startSession() const { send("startSession"); }
    void stopSession() const { send("stopSession"); }
    void logEvent(const std::string& event, const StringMap& parameters) const {
        send("logEvent:withParam:", {event, parameters});
    }
};

}  // namespace engine::plugin
