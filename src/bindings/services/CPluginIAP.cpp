#include "bindings/services/pluginMethods.h"
#include "services/plugins/PluginIAP.h"

namespace engine {

using plugin::PluginIAP;
using IapPlugin = PluginMethods<"PluginIAP", PluginIAP>;

static void getOrderId(PluginIAP& plugin, const char*, PyObject* listener) {
    plugin.getOrderId(ScriptCallback(listener));
}

static void getProductList(PluginIAP& plugin, const std::vector<std::string>& ids, PyObject* listener) {
    plugin.requestProducts(ids, ScriptCallback(listener));
}

static void restoreProducts(PluginIAP& plugin, PyObject* forEach, PyObject* whenFinished,
                            const std::optional<std::string>& userName) {
    plugin.restoreProducts(ScriptCallback(forEach), ScriptCallback(whenFinished), userName.value_or(""));
}

static constexpr ScriptMethod purchaseMethods[] = {
    IapPlugin::create,
    IapPlugin::setDebugMode,
    IapPlugin::getSDKVersion,
    IapPlugin::configDeveloperInfo,
    method<"PluginIAP", "GetOrderID", getOrderId>("GetOrderID(product, callback)"),
    method<"PluginIAP", "SetResultListener",
           [](PluginIAP& p, PyObject* listener) { p.setResultListener(ScriptCallback(listener)); }>(
        "SetResultListener(callback)"),
    method<"PluginIAP", "PayForProduct", [](PluginIAP& p, const LenientTextMap& product) { p.payForProduct(product); }>(
        "PayForProduct(product)"),
    method<"PluginIAP", "GetProductList", getProductList>("GetProductList(products, callback)"),
    method<"PluginIAP", "RestoreProducts", restoreProducts>("RestoreProducts(forEach, whenFinished)", "appUserName"),
};

ScriptType cPluginIAP{
    .name = "CPluginIAP",
    .wraps = &scriptTypeOf<PluginIAP>,
    .methods = purchaseMethods,
    .creator = plainCreator<PluginIAP>,
};

}  // namespace engine
