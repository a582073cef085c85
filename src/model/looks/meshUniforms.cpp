#include "model/looks/meshUniforms.h"

#include <cmath>
#include <span>

#include "model/lights/DirectionalShadow.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/looks/MeshDraw.h"
#include "model/looks/meshTextures.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "scene/Director.h"

namespace engine {

namespace {

/// The units below these are left to the textures of scripts' shader code.
enum Unit : unsigned {
    NORMAL = 6,
    SPECULAR,
    ENVIRONMENT,
    REFLECT,
    SECOND,
    FLOW,
    MASK,
    TEMPLATE,
    SHADOW,
    BONES,
    EMISSION
};

/// One uniform of the program that draws.
struct Target {
    GLProgram& program;
    int location;

    void operator=(int value) const { program.setUniformLocationWith1i(location, value); }
    void operator=(float value) const { program.setUniformLocationWith1f(location, value); }
    void operator=(const Vec2& value) const { program.setUniformLocationWith2fv(location, &value.x, 1); }
    void operator=(const Vec3& value) const { program.setUniformLocationWith3fv(location, &value.x, 1); }
    void operator=(const Vec4& value) const { program.setUniformLocationWith4fv(location, &value.x, 1); }
    void operator=(const Mat4& value) const { program.setUniformLocationWithMatrix4fv(location, value.m, 1); }
    void operator=(const std::vector<float>& values) const {
        program.setUniformLocationWith1fv(location, values.data(), values.size());
    }
    void operator=(const std::vector<Vec3>& values) const {
        program.setUniformLocationWith3fv(location, reinterpret_cast<const float*>(values.data()), values.size());
    }

    void bind(Unit unit, unsigned texture, unsigned kind = GL_TEXTURE_2D) const {
        *this = static_cast<int>(unit);
        GLStateCache::bindTextureN(unit, texture, kind);
    }
    void bindSampled(Unit unit, Texture2D* texture, const TextureSampling& sampling = {}) const {
        bind(unit, orWhite(texture)->getName());
        beginSampling(unit, *orWhite(texture), sampling);
    }
    /// For a map that lies on the mesh as its picture does.
    void bindMap(Unit unit, Texture2D* texture, const MeshLook& look) const {
        bindSampled(unit, texture, {.wrapS = look.sampling.wrapS, .wrapT = look.sampling.wrapT});
    }
};

const GlobalEffectManager& effects() {
    return *GlobalEffectManager::getInstance();
}

float isPremultiplied(const Texture2D* texture) {
    return texture && texture->hasPremultipliedAlpha();
}

/// A blend that takes the colours as they come expects them as the picture has them, unless it is made for multiplied
/// ones.
float staysPremultiplied(const Texture2D* texture, const BlendFunc& blend) {
    if (blend.src != GL_ONE || blend == BlendFunc::DISABLE) return false;
    return isPremultiplied(texture) || blend.dst == GL_ONE_MINUS_SRC_ALPHA;
}

/// Such a mesh ignores the alpha of its picture, also while the model fades.
float isOpaque(const MeshLook& look) {
    return look.blend ? *look.blend == BlendFunc::DISABLE : !look.transparent;
}

/// Kept below 1, where floats are fine enough.
Vec2 scrolled(const MeshLook::Flow& flow) {
    const double time = Director::getInstance()->getTotalTime();
    return {static_cast<float>(std::fmod(flow.speed.x * time, 1)),
            static_cast<float>(std::fmod(flow.speed.y * time, 1))};
}

Vec3 outlineWidths(const MeshLook::Outline& outline) {
    if (!outline.keepDisplayWidth) return {outline.width, 0, 0};
    const Size& window = Director::getInstance()->getWinSize();
    return {0, outline.width * 2 / window.width, outline.width * 2 / window.height};
}

struct MeshUniform {
    const char* name;
    void (*send)(const Target& uniform, const MeshDraw& draw, const MeshLook& look);
};

// clang-format off
constexpr MeshUniform commonUniforms[] = {
    {"u_meshColor", [](auto& u, auto&, auto& look) { u = look.color; }},
    {"u_meshNodeColor", [](auto& u, auto& draw, auto&) { u = draw.getDisplayColor(); }},
    {"u_meshFlatColor", [](auto& u, auto& draw, auto&) { u = draw.flatColor; }},
    {"u_meshAlphaCutoff", [](auto& u, auto&, auto& look) { u = look.alphaCutoff; }},
    {"u_meshAlpha", [](auto& u, auto& draw, auto& look) {
         u = Vec4(isPremultiplied(draw.texture), staysPremultiplied(draw.texture, draw.states.blend), isOpaque(look),
                  draw.states.blend == BlendFunc::DISABLE);
     }},
    {"u_meshView", [](auto& u, auto& draw, auto&) { u = draw.surroundings->view; }},
    {"u_eyeWorldPos", [](auto& u, auto& draw, auto&) { u = draw.surroundings->eye; }},
    {"u_meshBones", [](auto& u, auto& draw, auto&) { u.bind(BONES, draw.bones.getName()); }},
    {"u_meshBonesLayout", [](auto& u, auto& draw, auto&) { u = draw.bones.getLayout(); }},
    {"u_AmbientLightSourceColor", [](auto& u, auto& draw, auto&) { u = draw.getLights().ambient; }},
    {"u_DirLightSourceColor", [](auto& u, auto& draw, auto&) { u = draw.getLights().directionalColors; }},
    {"u_DirLightSourceDirection", [](auto& u, auto& draw, auto&) { u = draw.getLights().directions; }},
    {"u_PointLightSourceColor", [](auto& u, auto& draw, auto&) { u = draw.getLights().points.colors; }},
    {"u_PointLightSourcePosition", [](auto& u, auto& draw, auto&) { u = draw.getLights().points.positions; }},
    {"u_PointLightSourceRangeInverse", [](auto& u, auto& draw, auto&) { u = draw.getLights().points.inverseRanges; }},
    {"u_SpotLightSourceColor", [](auto& u, auto& draw, auto&) { u = draw.getLights().spots.colors; }},
    {"u_SpotLightSourcePosition", [](auto& u, auto& draw, auto&) { u = draw.getLights().spots.positions; }},
    {"u_SpotLightSourceRangeInverse", [](auto& u, auto& draw, auto&) { u = draw.getLights().spots.inverseRanges; }},
    {"u_SpotLightSourceDirection", [](auto& u, auto& draw, auto&) { u = draw.getLights().spotDirections; }},
    {"u_SpotLightSourceInnerAngleCos", [](auto& u, auto& draw, auto&) { u = draw.getLights().innerCosines; }},
    {"u_SpotLightSourceOuterAngleCos", [](auto& u, auto& draw, auto&) { u = draw.getLights().outerCosines; }},
    {"u_specIntensity", [](auto& u, auto&, auto& look) { u = look.specular.intensity; }},
    {"u_specPower", [](auto& u, auto&, auto& look) { u = look.specular.power; }},
    {"u_specularTex", [](auto& u, auto&, auto& look) { u.bindMap(SPECULAR, look.specular.texture, look); }},
    {"u_normalTex", [](auto& u, auto&, auto& look) { u.bindMap(NORMAL, look.normalTexture, look); }},
    {"u_meshSecondTex", [](auto& u, auto&, auto& look) { u.bindMap(SECOND, look.secondUV.texture, look); }},
    {"u_meshSecond", [](auto& u, auto&, auto& look) {
         u = Vec4(look.secondUV.tint.x, look.secondUV.tint.y, look.secondUV.tint.z, look.secondUV.strength);
     }},
    {"u_meshEmission", [](auto& u, auto&, auto& look) { u = look.emission.color; }},
    {"u_meshEmissionTex", [](auto& u, auto&, auto& look) {
         u.bindSampled(EMISSION, look.emission.texture, look.emission.sampling);
     }},
    {"u_meshScroll", [](auto& u, auto&, auto& look) {
         u = look.flow && !look.flow->texture ? scrolled(*look.flow) : Vec2();
     }},
    {"u_fogColor", [](auto& u, auto&, auto&) { u = effects().getFog().color; }},
    {"u_fogEquation", [](auto& u, auto&, auto&) { u = effects().getFog().equation; }},
    {"u_fogStart", [](auto& u, auto&, auto&) { u = effects().getFog().start; }},
    {"u_fogEnd", [](auto& u, auto&, auto&) { u = effects().getFog().end; }},
    {"u_fogDensity", [](auto& u, auto&, auto&) { u = effects().getFog().density; }},
};

constexpr MeshUniform outlineUniforms[] = {
    {"u_meshOutline", [](auto& u, auto&, auto& look) { u = outlineWidths(*look.outline); }},
};

constexpr MeshUniform environmentUniforms[] = {
    {"u_meshEnvTex", [](auto& u, auto&, auto& look) {
         u.bind(ENVIRONMENT, look.environment.cube->getCubeName(), GL_TEXTURE_CUBE_MAP);
     }},
    {"u_meshReflectTex", [](auto& u, auto&, auto& look) { u.bindMap(REFLECT, look.environment.reflectTexture, look); }},
    {"u_meshEnvMix", [](auto& u, auto&, auto& look) { u = look.environment.mix; }},
};

constexpr MeshUniform flowUniforms[] = {
    {"u_meshFlowTex", [](auto& u, auto&, auto& look) { u.bindSampled(FLOW, look.flow->texture); }},
    {"u_meshFlowMask", [](auto& u, auto&, auto& look) { u.bindMap(MASK, look.flow->mask, look); }},
    {"u_meshFlowOffset", [](auto& u, auto&, auto& look) { u = scrolled(*look.flow); }},
    {"u_meshFlow", [](auto& u, auto&, auto& look) {
         u = Vec3(isPremultiplied(look.flow->texture), look.flow->adds, look.flow->secondCoords);
     }},
};

constexpr MeshUniform overlayUniforms[] = {
    {"u_meshOverlayTex", [](auto& u, auto&, auto& look) { u.bindSampled(FLOW, look.overlay->texture); }},
    {"u_meshOverlayCull", [](auto& u, auto&, auto& look) { u.bindSampled(MASK, look.overlay->cullTexture); }},
    {"u_meshOverlayPlace", [](auto& u, auto&, auto& look) { u = look.overlayParams.scaleAndOffset; }},
    {"u_meshOverlay", [](auto& u, auto&, auto& look) {
         const MeshOverlay& overlay = *look.overlay;
         u = Vec4(isPremultiplied(overlay.texture), staysPremultiplied(overlay.texture, overlay.blend),
                  overlay.useNormals, overlay.cullTexture ? look.overlayParams.alphaThreshold : 0);
     }},
};

constexpr MeshUniform paletteUniforms[] = {
    {"u_meshTemplate", [](auto& u, auto&, auto& look) { u.bindMap(TEMPLATE, look.palette->texture, look); }},
    {"u_T_ColorR", [](auto& u, auto&, auto& look) { u = look.palette->red; }},
    {"u_T_ColorG", [](auto& u, auto&, auto& look) { u = look.palette->green; }},
    {"u_T_ColorB", [](auto& u, auto&, auto& look) { u = look.palette->blue; }},
    {"u_sePos", [](auto& u, auto&, auto& look) { u = look.palette->area; }},
    {"u_meshPalette", [](auto& u, auto&, auto& look) {
         u = Vec3(look.palette->texture != nullptr, static_cast<float>(look.palette->mode), look.palette->bloom);
     }},
};

constexpr MeshUniform shadowUniforms[] = {
    {"u_shadowpMap", [](auto& u, auto& draw, auto&) { u.bind(SHADOW, draw.shadow->getTexture()->getName()); }},
    {"u_lightPVMMatrix", [](auto& u, auto& draw, auto&) {
         u = draw.shadow->lightCamera->getViewProjectionMatrixCached(false);
     }},
    {"u_sampleSize", [](auto& u, auto& draw, auto&) {
         const Size& size = draw.shadow->getTexture()->getContentSizeInPixels();
         u = Vec2(1 / size.width, 1 / size.height);
     }},
    {"u_shadowCamFocusLen", [](auto& u, auto& draw, auto&) { u = draw.shadow->getLightDistance(); }},
    {"u_shadowColor", [](auto& u, auto&, auto&) { u = effects().getShadowColor(); }},
    {"u_shadowFactor", [](auto& u, auto&, auto&) { u = effects().getShadowFadeFactor(); }},
};

constexpr MeshUniform planarUniforms[] = {
    {"u_meshToGround", [](auto& u, auto& draw, auto&) { u = draw.surroundings->planar->toGround; }},
    {"u_meshGround", [](auto& u, auto& draw, auto&) { u = draw.surroundings->planar->wayToGround; }},
};
// clang-format on

/// Uniforms, and whether a draw has what they are made from: a script's code may use their names in any variant.
struct UniformGroup {
    std::span<const MeshUniform> uniforms;
    bool (*applies)(const MeshDraw& draw);
};

constexpr UniformGroup uniformGroups[] = {
    {commonUniforms, [](auto&) { return true; }},
    {outlineUniforms, [](auto& draw) { return draw.look->outline.has_value(); }},
    {environmentUniforms, [](auto& draw) { return draw.look->environment.cube != nullptr; }},
    {flowUniforms, [](auto& draw) { return draw.look->flow.has_value(); }},
    {overlayUniforms, [](auto& draw) { return draw.look->overlay.has_value(); }},
    {paletteUniforms, [](auto& draw) { return draw.look->palette.has_value(); }},
    {shadowUniforms, [](auto& draw) { return draw.shadow != nullptr; }},
    {planarUniforms, [](auto& draw) { return draw.surroundings->planar.has_value(); }},
};

}  // namespace

void connectMeshUniforms(GLProgramState& state) {
    for (const UniformGroup& group : uniformGroups) {
        for (const MeshUniform& row : group.uniforms) {
            state.setUniformCallback(row.name, [&group, &row](GLProgram* program, const Uniform* uniform) {
                // There is none when a script has given the state to a sprite.
                const MeshDraw* draw = MeshDraw::getCurrent();
                if (draw && group.applies(*draw)) row.send({*program, uniform->location}, *draw, *draw->look);
            });
        }
    }
}

}  // namespace engine
