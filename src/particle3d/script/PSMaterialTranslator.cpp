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

static const char* setBlending(PSMaterial& material, const PSValues& words) {
    BlendFunc& blend = material.blendFunc;
    const BlendWord first = meaningOf(words[0]), second = words.size() == 2 ? meaningOf(words[1]) : BlendWord{};
    blend = {first.source.value_or(blend.src), second.asSecond.value_or(first.destination.value_or(blend.dst))};
    if (first.source && (words.size() == 1 || second.asSecond)) return nullptr;
    return "add, alpha_blend, colour_blend, modulate or replace; or src_colour or dest_colour, and one, zero, "
           "src_colour or dest_colour";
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

/// Hands over the blocks of the kind.
template <typename Function>
static void forEachBlock(const PSAbstractNode& parent, std::string_view classWord, Function function) {
    parent.noteKnownWord(classWord);
    for (const auto& child : parent.children) {
        if (!child->isObject(classWord)) continue;
        child->noteUnderstood();
        function(*child);
    }
}

PSMaterial PSMaterialTranslator::translate(const PSAbstractNode& block, const std::string& file) {
    PSMaterial material;
    material.fileName = file;
    material.name = block.name;
    block.noteUnderstood();
    forEachBlock(block, "technique", [&](const PSAbstractNode& technique) {
        forEachBlock(technique, "pass", [&](const PSAbstractNode& pass) {
            applyKeywords(passKeywords, material, pass);
            forEachBlock(pass, "texture_unit",
                         [&](const PSAbstractNode& unit) { applyKeywords(textureUnitKeywords, material, unit); });
        });
    });
    if (material.blendFunc == BlendFunc::DISABLE) {
        logError("Material:\"%s\" blend not set yet! in file:\"%s\"", material.name.c_str(), file.c_str());
    }
    return material;
}

}  // namespace engine
