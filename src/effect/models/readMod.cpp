#include "effect/models/readMod.h"

#include "effect/files/KeywordTable.h"
#include "effect/files/keywords.h"
#include "effect/files/readBox.h"
#include "effect/models/CModReader.h"
#include "effect/resources/operands.h"

namespace engine {

namespace {

struct ModReading {
    CModReader& mod;
    const std::string& root;
    int version;
    std::string effectFolder = {};
    std::string animation = {};
};

}  // namespace

static void skipWords(ModReading&, CGetInfo& input) {
    input.counted([&] { input.word(); });
}

static void readFolder(ModReading& reading, CGetInfo& input) {
    if (const std::string name = input.word(); !name.empty()) reading.mod.folder = reading.root + name;
}

static void readAnimation(ModReading& reading, CGetInfo& input) {
    input.word();
    reading.animation = NormalizePath(input.word());
}

static void readMaterial(ModReading& reading, CGetInfo& input) {
    if (const std::string name = input.word(); !name.empty()) reading.mod.materialFiles.push_back(NormalizePath(name));
}

static void readMaterials(ModReading& reading, CGetInfo& input) {
    input.counted([&] { readMaterial(reading, input); });
}

// --- Effects ---

/// Before version 6 an effect turns about y alone, and one on a bone has no place.
template <bool OnBone>
static void readWornEffects(ModReading& reading, CGetInfo& input) {
    const bool isOld = reading.version < 6;
    input.counted([&] {
        CModReader::WornEffect effect;
        effect.path = reading.effectFolder + "/" + NormalizePath(input.word());
        if (OnBone) effect.bone = input.line();
        if (!OnBone || !isOld) effect.position = {input.number(), input.number(), input.number()};
        effect.scale = input.whole() / 1000;
        effect.rotation = (isOld ? Vec3(0, input.whole(), 0) : input.wholeVector()) * (degrees / 1000);
        if (!input.failed()) reading.mod.effects.push_back(effect);
    });
}

static constexpr KeywordRow<ModReading> effectRecords[] = {
    {keyword::placed, readWornEffects<false>},
    {keyword::attached, readWornEffects<true>},
    {keyword::unusedEffects, skipWords},
};

static void readEffects(ModReading& reading, CGetInfo& input) {
    reading.effectFolder = reading.root + input.word();
    if (reading.version < 6) {
        readWornEffects<false>(reading, input);
        return readWornEffects<true>(reading, input);
    }
    input.counted([&] {
        if (const auto* row = readKeyword(effectRecords, input)) row->read(reading, input);
    });
}

// --- The file ---

static constexpr KeywordRow<ModReading> modRecords[] = {
    {keyword::folder, readFolder},
    {keyword::box, [](auto& reading, auto& input) { reading.mod.box = readBox(input); }},
    {keyword::animation, readAnimation},
    {keyword::materials, readMaterials},
    {keyword::effects, readEffects},
    {keyword::unusedNames, skipWords},
    {keyword::unusedValue, ignoreNumbers<1>},
};

/// Files count on reading to end with the text, whatever number of blocks they announce.
static bool readBlocks(ModReading& reading, CGetInfo& input) {
    for (int left = input.integer(); left > 0 && !input.failed() && !input.atEnd(); --left) {
        if (!readRecord(modRecords, reading, input)) return false;
    }
    return true;
}

static void readFixedLayout(ModReading& reading, CGetInfo& input) {
    const bool hasLists = reading.version >= 3;
    const int subVersion = hasLists ? input.integer() : reading.version;
    reading.mod.box = readBox(input);
    readFolder(reading, input);
    if (subVersion >= 2) readAnimation(reading, input);
    if (!hasLists) {
        while (!input.failed()) readMaterial(reading, input);
        return;
    }
    readMaterials(reading, input);
    skipWords(reading, input);
    readEffects(reading, input);
}

/// The model is named after the folder of its first material.
static std::string modelFileOf(const CModReader& mod) {
    const size_t slash = mod.materialFiles.empty() ? 0 : mod.materialFiles.front().rfind('/');
    if (slash == 0 || slash == std::string::npos) return {};
    return mod.folder + "/" + mod.materialFiles.front().substr(0, slash) + ".c3b";
}

bool readMod(CGetInfo& input, const std::string& root, CModReader& mod) {
    ModReading reading{mod, root, input.integer()};
    if (reading.version < 5) {
        readFixedLayout(reading, input);
    } else if (!readBlocks(reading, input)) {
        return false;
    }
    if (mod.folder.empty()) return false;

    mod.modelFile = modelFileOf(mod);
    const std::string& animation = reading.animation;
    if (animation.empty()) return true;
    if (animation.size() <= 3 || !animation.ends_with("ani")) return false;
    mod.animationFile = mod.folder + "/" + animation.substr(0, animation.size() - 3) + "c3b";
    return true;
}

}  // namespace engine
