#include "particle3d/script/PSMaterialTranslator.h"

#include "base/log.h"
#include "particle3d/script/PSKeyword.h"
#include "renderer/gl.h"

namespace engine {

namespace {

enum Switch { OFF, ON };
PSWords wordsOf(Switch) {
    return {"off", "on"};
}

enum AddressMode { CLAMP, REPEAT, MIRROR };
PSWords wordsOf(AddressMode) {
    return {"clamp", "repeat", "mirror"};
}

/// What a word of "scene_blend" means in the first place and in the second.
struct BlendWord {
    std::string_view word;
    std::optional<unsigned> source = {};
    std::optional<unsigned> destination = {};
    std::optional<unsigned> asSecond = {};
};

}  // namespace

static constexpr BlendWord blendWords[] = {
    {"add", GL_ONE, GL_ONE},
    {"alpha_blend", GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA},
    {"colour_blend", GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR},
    {"modulate", GL_DST_COLOR, GL_ZERO},
    {"replace", GL_ONE, GL_ZERO},
    {"src_colour", GL_SRC_COLOR, {}, GL_SRC_COLOR},
    {"dest_colour", GL_DST_COLOR, {}, GL_DST_COLOR},
    {"one", {}, {}, GL_ONE},
    {"zero", {}, {}, GL_ZERO},
};

static BlendWord meaningOf(const std::string& word) {
    const auto found = std::ranges::find(blendWords, word, &BlendWord::word);
    return found == std::end(blendWords) ? BlendWord{} : *found;
}

static void setBlending(PSMaterial& material, const PSValues& words) {
    BlendFunc& blend = material.blendFunc;
    const BlendWord first = meaningOf(words[0]);
    blend = {first.source.value_or(blend.src), first.destination.value_or(blend.dst)};
    if (words.size() == 2) blend.dst = meaningOf(words[1]).asSecond.value_or(blend.dst);
}

static void setSpecular(PSMaterial& material, const PSValues& values) {
    float numbers[5];
    readRealsOrZeros(values, numbers);
    material.specularColor = Vec4(numbers);
    material.shininess = numbers[4];
}

static void setWrapMode(PSMaterial& material, AddressMode mode) {
    static constexpr unsigned modes[] = {GL_CLAMP_TO_EDGE, GL_REPEAT, GL_MIRRORED_REPEAT};
    material.wrapMode = modes[mode];
}

static constexpr PSKeyword<PSMaterial> passKeywords[] = {
    keyword<[](PSMaterial& m, Switch on) { m.isEnabledLight = on; }>("lighting"),
    keyword<&PSMaterial::ambientColor>("ambient"),
    keyword<&PSMaterial::diffuseColor>("diffuse"),
    keyword<setSpecular>("specular"),
    keyword<&PSMaterial::emissiveColor>("emissive"),
    keyword<setBlending>("scene_blend"),
    keyword<[](PSMaterial& m, Switch on) { m.depthTest = on; }>("depth_check"),
    keyword<[](PSMaterial& m, Switch on) { m.depthWrite = on; }>("depth_write"),
};

static constexpr PSKeyword<PSMaterial> textureUnitKeywords[] = {
    keyword<[](PSMaterial& m, const PSValues& words) { m.textureFile = words[0]; }>("texture"),
    keyword<setWrapMode>("tex_address_mode"),
};

static void translatePass(const PSAbstractNode& pass, PSMaterial& material) {
    applyKeywords(passKeywords, material, pass);
    for (const auto& unit : pass.children) {
        if (unit->isObject("texture_unit")) applyKeywords(textureUnitKeywords, material, *unit);
    }
}

PSMaterial PSMaterialTranslator::translate(const PSAbstractNode& block, const std::string& file) {
    PSMaterial material;
    material.fileName = file;
    material.name = block.name;
    for (const auto& technique : block.children) {
        if (!technique->isObject("technique")) continue;
        for (const auto& pass : technique->children) {
            if (pass->isObject("pass")) translatePass(*pass, material);
        }
    }
    if (material.blendFunc == BlendFunc::DISABLE) {
        logError("Material:\"%s\" blend not set yet! in file:\"%s\"", material.name.c_str(), file.c_str());
    }
    return material;
}

}  // namespace engine
