#include "base/Configuration.h"

#include "base/Scheduler.h"
#include "base/log.h"

namespace engine {

static Configuration* configuration = nullptr;
std::function<void()> Configuration::reloadLitShaders;

Configuration* Configuration::getInstance() {
    if (!configuration) configuration = new Configuration;
    return configuration;
}

void Configuration::destroyInstance() {
    if (configuration) configuration->release();
    configuration = nullptr;
}

Configuration::Configuration() {
    _values["compiled_with_profiler"] = false;
    _values["compiled_with_gl_state_cache"] = true;
    _values["build_type"] = "RELEASE";
}

const Value& Configuration::getValue(const std::string& key, const Value& defaultValue) const {
    const auto found = _values.find(key);
    return found == _values.end() ? defaultValue : found->second;
}

bool* Configuration::switchOf(const std::string& key) {
    if (key == "old_download") return &_oldDownload;
    if (key == "gl.supports_vao") return &_shareableVAO;
    if (key == "gl.gamma_correct") return &_gammaCorrect;
    if (key == "sequence_use_array") return &_sequenceUseArray;
    if (key == "3d.old_phong") return &_oldPhong;
    return nullptr;
}

int* Configuration::lightCountOf(const std::string& key) {
    if (key == "3d.max_dir_light") return &_maxDirLights;
    if (key == "3d.max_point_light") return &_maxPointLights;
    if (key == "3d.max_spot_light") return &_maxSpotLights;
    return nullptr;
}

void Configuration::updateDictValue(const std::string& key, const Value& value) {
    if (int* count = lightCountOf(key)) {
        if (*count == value.asInt()) return;
        *count = value.asInt();
        requestShaderReload();
    } else if (bool* setting = switchOf(key)) {
        *setting = value.asBool();
    } else if (key == "3d.animate_quality") {
        _animateQuality = value.asInt();
    } else if (key == "gl_err_check") {
        setGLErrorCheckEnabled(value.asBool());
    } else {
        return;
    }
    _values[key] = value;
}

void Configuration::loadConfig(const ValueMap& file) {
    const auto find = [](const ValueMap& map, const char* key) -> const Value& {
        const auto found = map.find(key);
        return found == map.end() ? Value::Null : found->second;
    };
    const Value& data = find(file, "data");
    if (find(find(file, "metadata").asValueMap(), "format").asInt() != 1 || data.getType() != Value::Type::MAP) return;

    for (const auto& [key, value] : data.asValueMap()) _values.emplace(key, value);
    const std::pair<const char*, int*> numbers[] = {{"3d.max_dir_light", &_maxDirLights},
                                                    {"3d.max_point_light", &_maxPointLights},
                                                    {"3d.max_spot_light", &_maxSpotLights},
                                                    {"3d.animate_quality", &_animateQuality}};
    for (const auto& [key, number] : numbers) *number = _values.emplace(key, *number).first->second.asInt();
    _values["gl_err_check"] = isGLErrorCheckEnabled();
    requestShaderReload();
}

void Configuration::requestShaderReload() {
    static bool pending = false;
    if (pending) return;
    pending = true;
    Scheduler::getMain()->performFunctionInMainThread([] {
        pending = false;
        if (reloadLitShaders) reloadLitShaders();
    });
}

}  // namespace engine
