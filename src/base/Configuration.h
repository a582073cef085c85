#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"
#include "base/Value.h"

namespace engine {

/// What the graphics card can do, and the engine's settings. Scripts read all of it by key, and may change some keys
/// while the game runs. Main thread only.
class Configuration : public Ref {
public:
    static Configuration* getInstance();
    static void destroyInstance();

    /// Asks the current GL context what it can do.
    void gatherGPUInfo();

    /// The default itself when the key is unknown.
    const Value& getValue(const std::string& key, const Value& defaultValue = Value::Null) const;
    /// Only stores; nothing else changes.
    void setValue(const std::string& key, const Value& value) { _values[key] = value; }
    /// Changes a setting and what depends on it. Keys that are no settings are ignored.
    void updateDictValue(const std::string& key, const Value& value);
    /// Adds what a configuration file (a property list that has been read) says of keys that are still unknown.
    void loadConfig(const ValueMap& file);
    std::string getValuesDescription() const { return Value(_values).getDescription(); }

    int getMaxTextureSize() const { return _maxTextureSize; }
    int getMaxTextureUnits() const { return _maxTextureUnits; }
    bool supportsNPOT() const { return _npot; }
    bool supportsPVRTC() const { return _pvrtc; }
    /// The textures are always unpacked by the engine.
    bool supportsETC() const { return false; }
    bool supportsS3TC() const { return _s3tc; }
    bool supportsATITC() const { return _atitc; }
    bool supportsBGRA8888() const { return _bgra8888; }
    bool supportsDiscardFramebuffer() const { return _discardFramebuffer; }
    bool supportsShareableVAO() const { return _shareableVAO; }
    bool supportsMapBuffer() const { return true; }
    bool supportsOESDepth24() const { return _depth24; }
    bool supportsOESPackedDepthStencil() const { return _packedDepthStencil; }
    bool supportsOESDepthTexture() const { return _depthTexture; }
    void setSupportsOESDepthTexture(bool supports);
    bool supportsShadowSampler() const { return _shadowSampler; }
    bool supportsInstance() const { return false; }
    bool supports32bpp() const { return true; }
    bool isGL3() const { return false; }
    bool isQualcommGPU() const { return _qualcommGPU; }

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

    /// Gives the bound frame buffer a depth buffer, and a stencil buffer in the same one where that works. `format` is
    /// where the search starts; formats the driver has refused once aren't tried again.
    bool genDepthAndStencilRenderBuffer(unsigned& depthBuffer, int width, int height, unsigned format);

    /// Called on the main thread, once however many changes there were, when lit shaders must be built anew.
    static std::function<void()> reloadLitShaders;

private:
    Configuration();
    bool* switchOf(const std::string& key);
    int* lightCountOf(const std::string& key);
    void requestShaderReload();
    bool genPackedRenderBuffer(unsigned& buffer, int width, int height);
    bool genDepthRenderBuffer(unsigned& buffer, int width, int height, unsigned format);

    ValueMap _values;
    int _maxTextureSize = 0;
    int _maxTextureUnits = 0;
    bool _npot = false;
    bool _pvrtc = false;
    bool _s3tc = false;
    bool _atitc = false;
    bool _bgra8888 = false;
    bool _discardFramebuffer = false;
    bool _shareableVAO = false;
    bool _depth24 = true;
    bool _packedDepthStencil = true;
    bool _depthTexture = false;
    bool _shadowSampler = false;
    bool _qualcommGPU = false;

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
