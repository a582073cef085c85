#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "postprocess/Bloom.h"
#include "postprocess/CamRadialBlur.h"
#include "postprocess/Refraction.h"
#include "renderer/Renderer.h"

namespace engine {

/// The effects over a camera's picture, in their order: bloom, refraction, radial blur, then the named ones as they
/// were first enabled. When one of them wants the finished picture, the scene is drawn into a pooled texture; each
/// effect draws it on into another, and the last lays it over the camera's target.
class PostProcessManager {
public:
    static PostProcessManager* getInstance();

    // --- On and off. With `clean` an effect gives up its programs and textures too. ---
    void enableBloomEffect(unsigned downScale, float radius, float sigma, float amount);
    void disableBloomEffect(bool clean);
    void enableRefractEffect(float offset);
    void disableRefractEffect(bool clean);
    void enableRadialBlurEffect(uint16_t cameraMask, const Vec2& center, float sampleDistance, float sampleStrength);
    void disableRadialBlurEffect(bool clean);
    void enableFxaaEffect(uint16_t cameraMask);
    void disableFxaaEffect(bool clean);
    void enableCustomEffect(const std::string& name, GLProgramState* state, uint16_t cameraMask);
    void disableCustomEffect(const std::string& name, bool clean);
    /// Drops the disabled effects and the pooled textures.
    void purgeUnused();
    void reset();

    // --- For nodes, while they draw. Null unless the effect is on and the draw is for a camera's own picture. ---
    Bloom* getBloom(const Renderer& renderer) const;
    Refraction* getRefraction(const Renderer& renderer) const;

private:
    struct NamedEffect {
        std::string name;
        RefPtr<CustomEffect> effect;
    };
    struct FboPoolEntry {
        RefPtr<FboTexture> texture;
        unsigned lastFrame;
    };

    PostProcessManager();
    bool prepareFrame(Renderer* renderer);
    void applyEffects(Renderer* renderer);
    void forgetCommands();
    void beginCapture(Renderer* renderer);
    /// One of the viewport's size that isn't `inUse`, or null.
    FboTexture* acquireFboTexture(const FboTexture* inUse);

    RefPtr<Bloom> _bloom;
    RefPtr<Refraction> _refraction;
    RefPtr<CamRadialBlur> _radialBlur;
    std::vector<NamedEffect> _customEffects;
    std::vector<FboPoolEntry> _pool;

    // Of the camera that draws:
    std::vector<PostProcess*> _chain;  // those that want its picture
    FboTexture* _current = nullptr;    // holds the picture so far; the pool owns it
    int _viewport[4] = {};
    Renderer::ScissorMapping _outerScissor;
    bool _outerPremultiplied = false;
};

}  // namespace engine
