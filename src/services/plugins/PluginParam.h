#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

namespace engine::plugin {

using StringMap = std::map<std::string, std::string>;

/// A value for an adapter, kept as the JSON in which it travels. The bytes of a text pass as they are.
class PluginParam {
public:
    PluginParam() = default;
    PluginParam(int value) : _json(std::to_string(value)) {}
    PluginParam(float value);
    PluginParam(bool value) : _json(value ? "true" : "false") {}
    PluginParam(const char* text);
    PluginParam(const std::string& text) : PluginParam(text.c_str()) {}
    PluginParam(const StringMap& texts);
    /// Null values are left out.
    PluginParam(const std::map<std::string, PluginParam>& values);
    PluginParam(const std::set<std::string>& texts);
    static PluginParam arrayOf(const std::vector<PluginParam>& values);

    const std::string& json() const { return _json; }

private:
    std::string _json = "null";
};

using PluginParams = std::vector<PluginParam>;

}  // namespace engine::plugin
