#include "model/looks/meshTextures.h"

#include <map>

#include "model/files/ModelFile.h"
#include "renderer/gl.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"

namespace engine {

namespace {

struct Shared {
    RefPtr<Texture2D> white;
    std::map<TextureSampling, unsigned> samplers;
    uint32_t sampledUnits = 0;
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

unsigned samplerFor(const TextureSampling& sampling) {
    unsigned& sampler = shared().samplers[sampling];
    if (sampler) return sampler;
    glGenSamplers(1, &sampler);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, static_cast<int>(sampling.wrapS));
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, static_cast<int>(sampling.wrapT));
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, static_cast<int>(sampling.minFilter));
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, static_cast<int>(sampling.magFilter));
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

void beginSampling(unsigned unit, const Texture2D& texture, const TextureSampling& sampling) {
    if (&texture == shared().white) return;
    const bool smooth = texture.isAntiAlias();
    TextureSampling used = sampling;
    if (!used.magFilter) used.magFilter = smooth ? GL_LINEAR : GL_NEAREST;
    if (!used.minFilter) used.minFilter = smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST;
    // A filter between levels gives black where there are none. Its last bit tells the smooth ones.
    if (!texture.hasMipmaps()) used.minFilter = used.minFilter & 1 ? GL_LINEAR : GL_NEAREST;
    glBindSampler(unit, samplerFor(used));
    shared().sampledUnits |= 1u << unit;
}

void endSampling() {
    uint32_t& units = shared().sampledUnits;
    for (unsigned unit = 0; units; ++unit, units >>= 1) {
        if (units & 1) glBindSampler(unit, 0);
    }
}

}  // namespace engine
