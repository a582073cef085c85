#include "effect/drawing/EffectShaderCache.h"

#include <span>
#include <utility>

#include "effect/drawing/effectShaders.h"
#include "effect/effectCaches.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

static EffectShaderCache* instance = nullptr;

static std::string getShaderMacros(uint32_t key) {
    using enum EffectShaderCache::Feature;
    static constexpr std::pair<uint32_t, const char*> defines[] = {
        {CHANGE_COLOR, "CHANGE_COLOR;"},   {GRID_ANI, "GRID_ANI;"},
        {UV_OFFSET, "UV_OFFSET;"},         {ALPHA_CULLING, "ALPHA_CULLING;"},
        {TRANSFORM_4_3, "TRANSFORM_4_3;"}, {TRANSFORM_4_3_LOCKMASK, "TRANSFORM_4_3_LOCKMASK;"},
        {MASK_TEX, "MASK_TEX;"},           {LOCK_MASK, "LOCK_MASK;"},
        {LOCK_TEX, "LOCK_TEX;"},           {PREMULTIPLIED_BLEND, "PREMULTIPLIED_BLEND;"},
        {Z_REVERSED, "Z_REVERSED;"},
    };
    std::string macros;
    for (const auto& [bit, define] : defines) {
        if (key & bit) macros += define;
    }
    return macros;
}

static RefPtr<GLProgram> compile(const EffectShader& shader, uint32_t key) {
    const auto program = RefPtr<GLProgram>::adopt(new GLProgram);
    if (!program->initWithByteArrays(shader.vertex, shader.fragment, getShaderMacros(key))) return nullptr;
    for (unsigned i = 0; i < shader.attributes.size(); ++i) program->bindAttribLocation(shader.attributes[i], i);
    if (!program->link()) return nullptr;
    program->updateUniforms();
    return program;
}

EffectShaderCache* EffectShaderCache::getInstance() {
    if (!instance) {
        // Every load asks for the root, so this comes before anything is cached.
        clearEffectCachesAtReset();
        instance = new EffectShaderCache;
    }
    return instance;
}

void EffectShaderCache::destroyInstance() {
    delete std::exchange(instance, nullptr);
}

GLProgram* EffectShaderCache::getGLProgram(Family family, uint32_t key) {
    const auto found = _programs.find({family, key});
    if (found != _programs.end()) return found->second;
    // A thread that may not compile leaves no entry behind.
    return _programs[{family, key}] = compile(family == Family::QUADS ? quadShader : ribbonShader, key);
}

void EffectShaderCache::clearPrograms() {
    _programs.clear();
}

void EffectShaderCache::setEffectResPath(const std::string& path) {
    m_ResPath = path.empty() || path.ends_with('/') ? path : path + "/";
}

}  // namespace engine
