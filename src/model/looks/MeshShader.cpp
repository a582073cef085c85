#include "model/looks/MeshShader.h"

#include "base/Configuration.h"
#include "base/StringUtils.h"
#include "model/Mesh.h"
#include "model/lights/DirectionalShadow.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/lights/LightSet.h"
#include "model/looks/meshShaderTexts.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/shaderCode.h"

namespace engine {

namespace {

struct Case {
    const Mesh& mesh;
    const MeshLook& look;
    MeshPass pass;
    bool instanced;
    bool lit;
    const DirectionalShadow* shadow;

    bool isColor() const { return pass == PASS_COLOR; }
};

/// A define of the shader texts, and when it is set. Its bit is its place in the table.
struct Feature {
    const char* define;
    bool (*isUsed)(const Case&);
};

constexpr Feature featureTable[] = {
    {"PASS_COLOR", [](const Case& c) { return c.isColor(); }},
    {"PASS_OVERLAY", [](const Case& c) { return c.pass == PASS_OVERLAY; }},
    {"PASS_OUTLINE", [](const Case& c) { return c.pass == PASS_OUTLINE; }},
    {"PASS_SHADOW_MAP", [](const Case& c) { return c.pass == PASS_SHADOW_MAP; }},
    {"PASS_PLANAR_SHADOW", [](const Case& c) { return c.pass == PASS_PLANAR_SHADOW; }},
    {"USE_SKIN", [](const Case& c) { return c.mesh.hasSkin(); }},
    {"USE_INSTANCES", [](const Case& c) { return c.instanced; }},
    {"USE_JOINTS", [](const Case& c) { return MeshShader::movesByJoints(c.mesh, c.pass, c.instanced); }},
    {"USE_VERTEX_COLOR", [](const Case& c) { return !c.mesh.getMeshData().colors.empty(); }},
    {"USE_SECOND_COORDS", [](const Case& c) { return !c.mesh.getMeshData().secondTexCoords.empty(); }},
    {"USE_MAP_COORDS", [](const Case& c) { return c.isColor() && !c.mesh.getMeshData().mapCoords.empty(); }},
    {"USE_EMISSION", [](const Case& c) { return c.isColor() && c.look.emission.color != Vec3::ZERO; }},
    {"USE_ALPHA_TEST", [](const Case& c) { return c.look.alphaTest; }},
    {"USE_LIGHT", [](const Case& c) { return c.lit; }},
    {"USE_SPECULAR", [](const Case& c) { return c.lit && c.look.specular.enabled; }},
    {"USE_SPECULAR_TEX", [](const Case& c) { return c.lit && c.look.specular.enabled && c.look.specular.texture; }},
    {"OLD_PHONG", [](const Case& c) { return c.lit && Configuration::getInstance()->isOldPhong(); }},
    {"USE_NORMAL_TEX",
     [](const Case& c) { return c.isColor() && c.look.normalTexture && !c.mesh.getMeshData().tangents.empty(); }},
    {"USE_ENV_TEX", [](const Case& c) { return c.isColor() && c.look.environment.cube && c.mesh.hasNormals(); }},
    {"USE_SECOND_UV", [](const Case& c) { return c.isColor() && c.look.secondUV.texture; }},
    {"USE_FLOW_TEX", [](const Case& c) { return c.isColor() && c.look.flow && c.look.flow->texture; }},
    {"USE_PALETTE", [](const Case& c) { return c.isColor() && c.look.palette; }},
    {"USE_FOG", [](const Case& c) { return c.isColor() && c.look.fog; }},
    {"USE_SHADOWMAP", [](const Case& c) { return c.shadow != nullptr; }},
    {"USE_PACKED_DEPTH", [](const Case& c) { return c.shadow && c.shadow->isPacked(); }},
    {"USE_SHADOWMAP_PCF",
     [](const Case& c) {
         return c.shadow && GlobalEffectManager::getInstance()->getShadowType() == GlobalEffectManager::SHADOW_MAP_PCF;
     }},
    {"USE_SHADOW_FADE_FACTOR",
     [](const Case& c) { return c.shadow && GlobalEffectManager::getInstance()->getShadowFadeFactor() > 0.001f; }},
};

std::string definesOf(const MeshShader& shader) {
    // GL has no arrays of the length 0.
    const auto length = [&](int kind) { return std::max(shader.lightCounts >> kind * 8 & 0xFF, 1u); };
    std::string defines = StringUtils::format("JOINTS %zu;DIR_LIGHTS %u;POINT_LIGHTS %u;SPOT_LIGHTS %u",
                                              MeshGeometry::JOINTS_PER_DRAW, length(0), length(1), length(2));
    for (size_t bit = 0; bit < std::size(featureTable); ++bit) {
        if (shader.features >> bit & 1) defines += std::string(";") + featureTable[bit].define + " 1";
    }
    return defines;
}

GLProgram* compile(const MeshShader& shader, const ShaderCodeContainer* code) {
    std::string vertex = meshVertexText, fragment = meshFragmentText;
    // The ways to the lights are worked out for each pixel: between the stages there is room for only a few.
    std::string waysToLights = "\n#ifdef PT_LIGHT_N_END\n#endif\n#ifdef SPOT_LIGHT_N_END\n#endif";
    generateLightCode(shader.lightCounts, waysToLights, fragment);
    InsertShaderCode(fragment, waysToLights, "\n// The ways to the lights");
    if (code) {
        InsertShaderCode(vertex, "\n" + code->vertVarCode, "\nvoid main()");
        InsertShaderCode(vertex, "\n" + code->vertCode, "\n// A script's code");
        InsertShaderCode(fragment, "\n" + code->fragVarCode, "\nvoid main()");
        InsertShaderCode(fragment, "\n" + code->fragCode, "\n// A script's code");
    }
    return GLProgram::createWithByteArrays(vertex.c_str(), fragment.c_str(), definesOf(shader));
}

}  // namespace

bool MeshShader::movesByJoints(const Mesh& mesh, MeshPass pass, bool instanced) {
    if (mesh.hasSkin() || pass == PASS_CUSTOM) return mesh.hasSkin();
    return instanced || mesh.look.shaderCode || pass == PASS_OUTLINE;
}

MeshShader MeshShader::of(const Mesh& mesh, MeshPass pass, bool instanced, const LightSet* lights,
                          const DirectionalShadow* shadow) {
    const bool isColor = pass == PASS_COLOR;
    const bool lit = isColor && lights && lights->isLit && mesh.hasNormals() && !mesh.look.excludedFromLight;
    const Case now{mesh, mesh.look, pass, instanced, lit, isColor ? shadow : nullptr};
    MeshShader shader{.lightCounts = lit ? lights->getCounts() : 0};
    for (size_t bit = 0; bit < std::size(featureTable); ++bit) shader.features |= featureTable[bit].isUsed(now) << bit;
    return shader;
}

GLProgram* MeshShader::getProgram(const ShaderCodeContainer* code) const {
    // "Normal" tells the cache that it depends on the number of lights.
    const std::string key = StringUtils::format("Shader3DMesh%s_%x_%x_%d", lightCounts ? "Normal" : "", features,
                                                lightCounts, code ? code->getObjectId() : 0);
    GLProgramCache* cache = GLProgramCache::getInstance();
    if (GLProgram* cached = cache->getGLProgram(key)) return cached;
    GLProgram* program = compile(*this, code);
    if (program) cache->addGLProgram(program, key);
    return program;
}

}  // namespace engine
