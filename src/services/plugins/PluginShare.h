#pragma once

#include "script/ScriptCallback.h"
#include "services/plugins/PluginProtocol.h"

namespace engine::plugin {

/// Shares through an outside service, and signs the player in with it.
class PluginShare : public PluginProtocol {
public:
    static constexpr const char* contract = "InterfaceShare";

    PluginShare() : PluginProtocol(contract) {}

    void setResultListener(ScriptCallback listener) { _listeners.share = std::move(listener); }
    void share(const StringMap& info);
    void login(ScriptCallback listener, const StringMap& info);
    void logout() const { send("logout"); }
    /// This listener hears one result only.
    void doMiscFunc(const StringMap& info, ScriptCallback listener);

    // Offers an address that the game was opened with to each of these plug-ins, until one takes it.
    static bool handleOpenURL(const std::string& url, const std::string& source);
    static bool handleOpenURL(const PluginParam& application, const std::string& url, const std::string& source,
                              const PluginParam& annotation);

    // The adapter's results.
    void onShareResult(int code, const char* message);
    void onLoginResult(int code, PyObject* result);
    void onMiscResult(int code, PyObject* result);

private:
    static bool offerToAll(const char* selector, const PluginParams& arguments);
    bool takeResult(const std::string& result, PyObject* arguments) override;
    void forgetScripts() override { _listeners = {}; }

    struct {
        ScriptCallback share;
        ScriptCallback login;
        ScriptCallback misc;
    } _listeners;
};

}  // namespace engine::plugin
