#pragma once

#include "bindings/services/serviceBindings.h"
#include "services/plugins/PluginManager.h"

// What the three plug-in types share.

namespace engine {

/// A parameter that is a dictionary of texts.
struct TextMap : plugin::StringMap {};
/// One in which any other value stands for the empty text.
struct LenientTextMap : TextMap {};

bool readTextMap(PyObject* dictionary, bool lenient, plugin::StringMap& result);

template <std::derived_from<TextMap> T>
struct Argument<T> : SingleArgument<T> {
    static bool read(ArgumentCursor& cursor, T& result) {
        return readTextMap(cursor.take(), std::is_same_v<T, LenientTextMap>, result);
    }
};

template <FixedText Class, typename Plugin>
struct PluginMethods {
    static PyObject* load(const std::string& name) {
        return wrapAnew(dynamic_cast<Plugin*>(plugin::PluginManager::getInstance()->loadPlugin(name)), false);
    }
    static void debug(Plugin& plugin, bool on) { plugin.setDebugMode(on); }
    static std::string version(Plugin& plugin) { return plugin.getSDKVersion(); }
    static void configure(Plugin& plugin, const TextMap& info) { plugin.configDeveloperInfo(info); }

    static constexpr ScriptMethod create = function<load>("Create(name)");
    static constexpr ScriptMethod setDebugMode = method<Class, "SetDebugMode", debug>("SetDebugMode(enabled)");
    static constexpr ScriptMethod getSDKVersion = method<Class, "GetSDKVersion", version>("GetSDKVersion");
    static constexpr ScriptMethod configDeveloperInfo =
        method<Class, "ConfigDeveloperInfo", configure>("ConfigDeveloperInfo(info)");
};

}  // namespace engine
