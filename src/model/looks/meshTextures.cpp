#include "model/looks/meshTextures.h"

#include <array>
#include <map>

#include "renderer/gl.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"

namespace engine {

namespace {

/// The values of `samplerSettings`.
using SamplerKey = std::array<unsigned, 4>;
constexpr unsigned samplerSettings[] = {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER, GL_TEXTURE_WRAP_S,
                                        GL_TEXTURE_WRAP_T};

struct Shared {
    RefPtr<Texture2D> white;
    std::map<SamplerKey, unsigned> samplers;
    uint32_t wrappedUnits = 0;
};

Shared& shared() {
    static Shared* const made = [] {
        Director::addResetStep(ResetStep::CACHES, [] {
            for (const auto& [key, sampler] : shared().samplers) glDeleteSamplers(1, &sampler);
            shared() = {};
        });
        return new Shared;
    }();
    return *made;
}

unsigned samplerFor(const SamplerKey& key) {
    unsigned& sampler = shared().samplers[key];
    if (sampler) return sampler;
    glGenSamplers(1, &sampler);
    for (size_t i = 0; i < key.size(); ++i) glSamplerParameteri(sampler, samplerSettings[i], static_cast<int>(key[i]));
    return sampler;
}

}  // namespace

Texture2D* orWhite(Texture2D* texture) {
    if (texture && texture->getName()) return texture;
    RefPtr<Texture2D>& white = shared().white;
    if (!white) {
        constexpr uint32_t pixel = 0xFFFFFFFF;
        white = RefPtr<Texture2D>::adopt(new Texture2D);
        white->initWithData(&pixel, sizeof pixel, PixelFormat::RGBA8888, 1, 1, {1, 1});
    }
    return white;
}

void wrapTexture(unsigned unit, const Texture2D& texture, unsigned wrapS, unsigned wrapT) {
    if (&texture == shared().white) return;
    const unsigned filter = texture.isAntiAlias() ? GL_LINEAR : GL_NEAREST;
    const unsigned levels = texture.isAntiAlias() ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
    glBindSampler(unit, samplerFor({texture.hasMipmaps() ? levels : filter, filter, wrapS, wrapT}));
    shared().wrappedUnits |= 1u << unit;
}

void endWrapping() {
    uint32_t& units = shared().wrappedUnits;
    for (unsigned unit = 0; units; ++unit, units >>= 1) {
        if (units & 1) glBindSampler(unit, 0);
    }
}

}  // namespace engine
