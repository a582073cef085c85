#include "bindings/services/pluginMethods.h"
#include "services/plugins/PluginAnalytics.h"

namespace engine {

using plugin::PluginAnalytics;
using AnalyticsPlugin = PluginMethods<"PluginAnalytics", PluginAnalytics>;

static PyObject* logEvent(PluginAnalytics& plugin, const std::string& event, Opt<PyObject*> dictionary) {
    plugin::StringMap parameters;
    if (dictionary && dictionary != Py_None && !readTextMap(dictionary, false, parameters)) return nullptr;
    plugin.logEvent(event, parameters);
    Py_RETURN_NONE;
}

static constexpr ScriptMethod analyticsMethods[] = {
    AnalyticsPlugin::create,
    AnalyticsPlugin::setDebugMode,
    AnalyticsPlugin::getSDKVersion,
    AnalyticsPlugin::configDeveloperInfo,
    method<"PluginAnalytics", "startSession", [](PluginAnalytics& p, AnyArguments) { p.startSession(); }>(
        "StartSession"),
    method<"PluginAnalytics", "stopSession", [](PluginAnalytics& p, AnyArguments) { p.stopSession(); }>("StopSession"),
    method<"PluginAnalytics", "logEvent", logEvent>("LogEvent(event)", "paramInfo"),
};

ScriptType cPluginAnalytics{
    .name = "CPluginAnalytics",
    .wraps = &scriptTypeOf<PluginAnalytics>,
    .methods = analyticsMethods,
    .creator = plainCreator<PluginAnalytics>,
};

}  // namespace engine
