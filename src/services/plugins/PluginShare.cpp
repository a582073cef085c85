#include "services/plugins/PluginShare.h"

#include <algorithm>

#include "script/py.h"

namespace engine::plugin {

void PluginShare::share(const StringMap& info) {
    if (!info.empty()) {
        send("share:", {info});
        return;
    }
    if (_listeners.share) onShareResult(1, "Share info error");
    PluginAdapter::log("The Share info of %s is empty!", getName());
}

void PluginShare::login(ScriptCallback listener, const StringMap& info) {
    _listeners.login = std::move(listener);
    send("login:", {info});
}

void PluginShare::doMiscFunc(const StringMap& info, ScriptCallback listener) {
    _listeners.misc = std::move(listener);
    send("doMiscFunc:", {info});
}

bool PluginShare::offerToAll(const char* selector, const PluginParams& arguments) {
    return std::ranges::any_of(all(), [&](PluginProtocol* plugin) {
        const auto* sharing = dynamic_cast<PluginShare*>(plugin);
        return sharing && sharing->affirms(selector, arguments);
    });
}

bool PluginShare::handleOpenURL(const std::string& url, const std::string& source) {
    return offerToAll("handleOpenURL:sourceApplication:", {url, source});
}

bool PluginShare::handleOpenURL(const PluginParam& application, const std::string& url, const std::string& source,
                                const PluginParam& annotation) {
    return offerToAll("handleApplication:openURL:sourceApplication:annotation:",
                      {application, url, source, annotation});
}

// --- Results ---

bool PluginShare::takeResult(const std::string& result, PyObject* arguments) {
    int code;
    const char* message;
    PyObject* object;
    if (result == "onShareResult" && PyArg_ParseTuple(arguments, "is", &code, &message)) {
        onShareResult(code, message);
    } else if (result == "onLoginResult" && PyArg_ParseTuple(arguments, "iO", &code, &object)) {
        onLoginResult(code, object);
    } else if (result == "onMiscResult" && PyArg_ParseTuple(arguments, "iO", &code, &object)) {
        onMiscResult(code, object);
    } else {
        return false;
    }
    return true;
}

void PluginShare::onShareResult(int code, const char* message) {
    if (!_listeners.share.isAlive()) PluginAdapter::log("Share result listener of %s is null!", getName());
    _listeners.share.call("(is)", code, message);
    PluginAdapter::log("Share result of %s is : %d(%s)", getName(), code, message);
}

void PluginShare::onLoginResult(int code, PyObject* result) {
    if (!_listeners.login.isAlive()) PluginAdapter::log("Share login listener is null!");
    _listeners.login.call("(iO)", code, result);
    PluginAdapter::log("Share Login result is : %d", code);
}

void PluginShare::onMiscResult(int code, PyObject* result) {
    const ScriptCallback listener = std::move(_listeners.misc);
    if (!listener.isAlive()) PluginAdapter::log("Share misc listener is null!");
    listener.call("(iO)", code, result);
    PluginAdapter::log("Share misc result is : %d", code);
}

}  // namespace engine::plugin
