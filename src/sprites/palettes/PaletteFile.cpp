#include "sprites/palettes/PaletteFile.h"

#include <cstdlib>
#include <span>
#include <sstream>

#include "base/log.h"
#include "base/utils.h"
#include "files/parseXml.h"
#include "files/readXmlFileData.h"

namespace engine {

using Element = rapidxml::xml_node<>;

/// Fills the numbers from a list with commas, as far as both go, and tells how many there were.
template <typename Parse>
static size_t readList(const char* text, std::span<float> numbers, Parse parse) {
    std::istringstream pieces(text);
    size_t count = 0;
    for (std::string piece; count < numbers.size() && std::getline(pieces, piece, ',');) {
        numbers[count++] = static_cast<float>(parse(piece.c_str()));
    }
    return count;
}

static TColorEntry readEntry(const char* text) {
    TColorEntry entry{};
    const size_t count = readList(text, entry, [](const char* piece) { return std::atoi(piece) / 256.0; });
    // Too few for a matrix: one factor for each channel.
    return count > 8 ? entry : TColorEntry{entry[0], 0, 0, 0, entry[1], 0, 0, 0, entry[2]};
}

static Vec4 readSubRectangle(const char* text) {
    float numbers[] = {0, 0, 1, 1};
    readList(text, numbers, [](const char* piece) { return utils::strtod(piece); });
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

static TColorVector readColors(const Element& colors) {
    static constexpr const char* groupNames[] = {"red", "green", "blue"};
    TColorVector table;
    for (size_t region = 0; region < table.groups.size(); ++region) {
        const Element* group = colors.first_node(groupNames[region]);
        if (!group) continue;
        for (const Element* color = group->first_node(); color; color = color->next_sibling("color")) {
            table.groups[region][attributeText(*color, "name")] = readEntry(attributeText(*color, "value"));
        }
    }
    return table;
}

static std::vector<PaletteFile::Mask> readMasks(const Element& sprites) {
    std::vector<PaletteFile::Mask> masks;
    for (const Element* sprite = sprites.first_node("sprite"); sprite; sprite = sprite->next_sibling("sprite")) {
        masks.push_back({attributeText(*sprite, "name"), attributeText(*sprite, "texture"),
                         readSubRectangle(attributeText(*sprite, "se"))});
    }
    return masks;
}

std::optional<PaletteFile> PaletteFile::read(const std::string& fullPath) {
    std::vector<char> text = readXmlFileData(fullPath);
    rapidxml::xml_document<> document;
    if (text[0] == '\0' || !parseXml(document, text.data(), fullPath)) {
        logError("ERROR:XML load error:%s", fullPath.c_str());
        return std::nullopt;
    }
    PaletteFile file;
    const Element* root = document.first_node("tcolor");
    if (!root) return file;
    if (const Element* colors = root->first_node("colors")) file.colors = readColors(*colors);
    if (const Element* sprites = root->first_node("sprites")) file.masks = readMasks(*sprites);
    return file;
}

}  // namespace engine
