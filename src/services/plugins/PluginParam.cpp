#include "services/plugins/PluginParam.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <cmath>

namespace engine::plugin {

PluginParam::PluginParam(float value) {
    if (!std::isfinite(value)) return;
    rapidjson::StringBuffer json;
    rapidjson::Writer(json).Double(value);
    _json = json.GetString();
}

PluginParam::PluginParam(const char* text) {
    if (!text) return;
    rapidjson::StringBuffer json;
    rapidjson::Writer(json).String(text);
    _json = json.GetString();
}

PluginParam::PluginParam(const StringMap& texts)
    : PluginParam(std::map<std::string, PluginParam>(texts.begin(), texts.end())) {}

PluginParam::PluginParam(const std::map<std::string, PluginParam>& values) {
    std::string members;
    for (const auto& [key, value] : values) {
        if (value._json != "null") members += (members.empty() ? "" : ",") + PluginParam(key)._json + ":" + value._json;
    }
    _json = "{" + members + "}";
}

PluginParam::PluginParam(const std::set<std::string>& texts)
    : PluginParam(arrayOf(PluginParams(texts.begin(), texts.end()))) {}

PluginParam PluginParam::arrayOf(const PluginParams& values) {
    std::string items;
    for (const PluginParam& value : values) items += (items.empty() ? "" : ",") + value._json;
    PluginParam array;
    array._json = "[" + items + "]";
    return array;
}

}  // namespace engine::plugin
