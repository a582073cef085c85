#include "services/plugins/PluginProtocol.h"

#include "base/once.h"
#include "files/JsonValue.h"
#include "network/whenScriptsEnd.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/json.h"

namespace engine::plugin {

/// Never destroyed: scripts may hold plug-ins until the process ends.
static auto& plugins = *new std::vector<PluginProtocol*>;

PluginProtocol::PluginProtocol(const char* contract) : _contract(contract) {
    plugins.push_back(this);
    once([] {
        whenScriptsEnd([] {
            for (PluginProtocol* plugin : all()) plugin->forgetScripts();
        });
    });
}

PluginProtocol::~PluginProtocol() {
    std::erase(plugins, this);
}

std::vector<RefPtr<PluginProtocol>> PluginProtocol::all() {
    std::vector<RefPtr<PluginProtocol>> living;
    for (PluginProtocol* plugin : plugins) {
        if (!plugin->isPendingDelete()) living.emplace_back(plugin);
    }
    return living;
}

void PluginProtocol::bind(std::unique_ptr<PluginAdapter> adapter, const std::string& className) {
    _name = className;
    _adapter = std::move(adapter);
    _adapter->setReceiver(std::bind_front(&PluginProtocol::onReport, this));
}

void PluginProtocol::onReport(const std::string& result, const std::string& arguments) {
    if (isPendingDelete()) return;
    const PythonHold hold;
    const RefPtr<PluginProtocol> kept = this;  // A listener may drop it.
    const PyOwned list(readJson(arguments, false));
    const PyOwned tuple(list && PyList_Check(list.get()) ? PyList_AsTuple(list.get()) : nullptr);
    if (tuple && takeResult(result, tuple.get())) return;
    PyErr_Clear();
    // Not the arguments: they may hold the player's session.
    PluginAdapter::log("Plugin %s made a malformed report '%s'", getName(), result.c_str());
}

// --- Requests ---

bool PluginProtocol::isBound() const {
    if (!_adapter) PluginAdapter::log("Plugin %s not right initilized", getName());
    return _adapter != nullptr;
}

bool PluginProtocol::knows(const std::string& selector, const std::string& shownAs) const {
    if (_adapter->responds(selector)) return true;
    PluginAdapter::log("Can't find function '%s' in class '%s'", shownAs.c_str(), getName());
    return false;
}

bool PluginProtocol::send(const char* selector, const PluginParams& arguments) const {
    if (!isBound() || !_adapter->conforms(_contract) || !knows(selector, selector)) return false;
    _adapter->perform(selector, arguments);
    return true;
}

bool PluginProtocol::affirms(const char* selector, const PluginParams& arguments) const {
    return _adapter && _adapter->conforms(_contract) && _adapter->responds(selector) &&
           JsonValue(parseJson(_adapter->perform(selector, arguments))).flag(false);
}

std::string PluginProtocol::getPluginVersion() const {
    if (_adapter) return callStringFuncWithParam("getPluginVersion");
    PluginAdapter::log("Plugin %p not right initilized", static_cast<const void*>(this));
    return "";
}

std::string PluginProtocol::getSDKVersion() const {
    return isBound() ? callStringFuncWithParam("getSDKVersion") : "";
}

void PluginProtocol::setDebugMode(bool debug) const {
    if (isBound() && knows("setDebugMode:", "setDebugMode")) _adapter->perform("setDebugMode:", {debug});
}

static PluginParam numbered(const PluginParams& parameters) {
    std::map<std::string, PluginParam> dictionary;
    for (size_t i = 0; i < parameters.size(); ++i) dictionary["Param" + std::to_string(i + 1)] = parameters[i];
    return dictionary;
}

std::string PluginProtocol::callFuncWithParam(const std::string& function, const PluginParams& parameters) const {
    if (!_adapter) PluginAdapter::log("Can't find OC data for plugin : %s", getName());
    const std::string selector = parameters.empty() ? function : function + ":";
    if (!_adapter || function.empty() || !knows(selector, selector)) return "";
    return _adapter->perform(selector, parameters.size() > 1 ? PluginParams{numbered(parameters)} : parameters);
}

std::string PluginProtocol::callStringFuncWithParam(const std::string& function, const PluginParams& parameters) const {
    return JsonValue(parseJson(callFuncWithParam(function, parameters))).text();
}

int PluginProtocol::callIntFuncWithParam(const std::string& function, const PluginParams& parameters) const {
    return JsonValue(parseJson(callFuncWithParam(function, parameters))).integer();
}

bool PluginProtocol::callBoolFuncWithParam(const std::string& function, const PluginParams& parameters) const {
    return callFloatFuncWithParam(function, parameters) != 0;
}

float PluginProtocol::callFloatFuncWithParam(const std::string& function, const PluginParams& parameters) const {
    return JsonValue(parseJson(callFuncWithParam(function, parameters))).number();
}

}  // namespace engine::plugin
