#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"
#include "base/Value.h"

namespace engine {

/// The engine's settings. Scripts read them by key, with what the graphics card can do, and may change some while the
/// game runs. Main thread only.
class Configuration : public Ref {
public:
    static Configuration* getInstance();
    static void destroyInstance();

    /// The default itself when the key is unknown.
    const Value& getValue(const std::string& key, const Value& defaultValue = Value::Null) const;
    /// Only stores; nothing else changes.
    void setValue(const std::string& key, const Value& value) { _values[key] = value; }
    /// Changes a setting and what depends on it. Keys that are no settings are ignored.
    void updateDictValue(const std::string& key, const Value& value);
    /// Adds what a configuration file (a property list that has been read) says of keys that are still unknown.
    void loadConfig(const ValueMap& file);
    std::string getValuesDescription() const { return Value(_values).getDescription(); }

    /// Are vertex array objects used?
    bool supportsShareableVAO() const { return _shareableVAO; }
    int getMaxSupportDirLightInShader() const { return _maxDirLights; }
    int getMaxSupportPointLightInShader() const { return _maxPointLights; }
    int getMaxSupportSpotLightInShader() const { return _maxSpotLights; }
    int getAnimateQuality() const { return _animateQuality; }
    bool isGammaCorrect() const { return _gammaCorrect; }
    bool isOldPhong() const { return _oldPhong; }
    bool isOldDownload() const { return _oldDownload; }
    bool isSequenceUseArray() const { return _sequenceUseArray; }

    void setDebugDrawEnabled(bool enabled) { _debugDraw = enabled; }
    bool isDebugDrawEnabled() const { return _debugDraw; }
    /// Loaders whose pictures must stay as they are clear this around a load.
    void setImageNeedPremultipliedAlpha(bool need) { _imageNeedPremultipliedAlpha = need; }
    bool isImageNeedPremultipliedAlpha() const { return _imageNeedPremultipliedAlpha; }

    /// Called on the main thread, once however many changes there were, when lit shaders must be built anew.
    static std::function<void()> reloadLitShaders;

private:
    Configuration();
    bool* switchOf(const std::string& key);
    int* lightCountOf(const std::string& key);
    void requestShaderReload();

    ValueMap _values;
    bool _shareableVAO = false;
    int _maxDirLights = 1;
    int _maxPointLights = 0;
    int _maxSpotLights = 0;
    int _animateQuality = 2;
    bool _gammaCorrect = false;
    bool _oldPhong = false;
    bool _oldDownload = false;
    bool _sequenceUseArray = false;
    bool _debugDraw = false;
    bool _imageNeedPremultipliedAlpha = true;
};

}  // namespace engine
