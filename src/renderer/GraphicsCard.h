#pragma once

namespace engine {

/// What the graphics card can do: nothing until there is a window. Scripts read the same in the Configuration.
class GraphicsCard {
public:
    static GraphicsCard* getInstance();

    /// Asks the current GL context.
    void gatherGPUInfo();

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

    /// Gives the bound frame buffer a depth buffer, and a stencil buffer in the same one where that works. `format` is
    /// where the search starts; formats the driver has refused once aren't tried again.
    bool genDepthAndStencilRenderBuffer(unsigned& depthBuffer, int width, int height, unsigned format);

private:
    int _maxTextureSize = 0;
    int _maxTextureUnits = 0;
    bool _npot = false;
    bool _pvrtc = false;
    bool _s3tc = false;
    bool _atitc = false;
    bool _bgra8888 = false;
    bool _discardFramebuffer = false;
    bool _depth24 = true;
    bool _packedDepthStencil = true;
    bool _depthTexture = false;
    bool _shadowSampler = false;
    bool _qualcommGPU = false;
};

}  // namespace engine
