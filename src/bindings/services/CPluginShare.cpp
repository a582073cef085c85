#include "bindings/services/pluginMethods.h"
#include "services/plugins/PluginShare.h"

namespace engine {

using plugin::PluginShare;
using SharePlugin = PluginMethods<"PluginShare", PluginShare>;

static void login(PluginShare& plugin, PyObject* listener, const LenientTextMap& info) {
    plugin.login(ScriptCallback(listener), info);
}

static void doMiscFunc(PluginShare& plugin, const LenientTextMap& info, PyObject* listener) {
    plugin.doMiscFunc(info, ScriptCallback(listener));
}

static constexpr ScriptMethod shareMethods[] = {
    SharePlugin::create,
    SharePlugin::setDebugMode,
    SharePlugin::getSDKVersion,
    SharePlugin::configDeveloperInfo,
    method<"PluginShare", "SetResultListener",
           [](PluginShare& p, PyObject* listener) { p.setResultListener(ScriptCallback(listener)); }>(
        "SetResultListener(callback)"),
    method<"PluginShare", "Share", [](PluginShare& p, const LenientTextMap& info) { p.share(info); }>("Share(info)"),
    method<"PluginShare", "Login", login>("Login(callback, info)"),
    method<"PluginShare", "Logout", [](PluginShare& p) { p.logout(); }>("Logout"),
    method<"PluginShare", "DoMiscFunc", doMiscFunc>("DoMiscFunc(info, callback)"),
};

ScriptType cPluginShare{
    .name = "CPluginShare",
    .wraps = &scriptTypeOf<PluginShare>,
    .methods = shareMethods,
    .creator = plainCreator<PluginShare>,
};

}  // namespace engine
