#include "sprites/SpriteSheet.h"

#include <cmath>
#include <cstdlib>
#include <functional>
#include <string_view>
#include <unordered_map>

#include "base/log.h"
#include "base/utils.h"
#include "base/valueOf.h"
#include "files/BinaryPlistReader.h"
#include "files/FileUtils.h"
#include "files/parseXml.h"
#include "files/plist.h"
#include "files/readXmlFileData.h"
#include "math/geometryStrings.h"

namespace engine {

/// A frame's values by key, however the list was read.
struct FrameValues {
    std::function<std::string(const char* key)> text;
    std::function<bool(const char* key)> flag;
    const char* advice;  // For a frame without its original size.

    float number(const char* key) const { return static_cast<float>(utils::atof(text(key).c_str())); }
};

std::vector<int> parseIntegerList(const std::string& text) {
    std::vector<int> numbers;
    for (size_t from = 0; from <= text.size();) {
        numbers.push_back(std::atoi(text.c_str() + from));
        const size_t space = text.find(' ', from);
        if (space == std::string::npos) break;
        from = space + 1;
    }
    return numbers;
}

std::vector<int> reverseWinding(std::vector<int> triangles) {
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) std::swap(triangles[i], triangles[i + 2]);
    return triangles;
}

static void readFrame(int format, const FrameValues& values, SpriteSheet::Frame& frame) {
    if (format == 0) {
        frame.rect = {values.number("x"), values.number("y"), values.number("width"), values.number("height")};
        frame.offset = {values.number("offsetX"), values.number("offsetY")};
        frame.originalSize = {std::fabs(std::trunc(values.number("originalWidth"))),
                              std::fabs(std::trunc(values.number("originalHeight")))};
        if (frame.originalSize.width == 0 || frame.originalSize.height == 0) {
            logDebug(
                "engine: WARNING: originalWidth/Height not found on the SpriteFrame. AnchorPoint won't work as "
                "expected. %s",
                values.advice);
        }
        return;
    }
    if (format < 3) {
        frame.rect = RectFromString(values.text("frame"));
        frame.rotated = format == 2 && values.flag("rotated");
        frame.offset = PointFromString(values.text("offset"));
        frame.originalSize = SizeFromString(values.text("sourceSize"));
        return;
    }
    frame.rect = RectFromString(values.text("textureRect"));
    frame.rotated = values.flag("textureRotated");
    frame.offset = PointFromString(values.text("spriteOffset"));
    frame.originalSize = SizeFromString(values.text("spriteSourceSize"));
    if (const std::string vertices = values.text("vertices"); !vertices.empty()) {
        frame.vertices = parseIntegerList(vertices);
        frame.verticesUV = parseIntegerList(values.text("verticesUV"));
        frame.triangles = reverseWinding(parseIntegerList(values.text("triangles")));
    }
    if (const std::string anchor = values.text("anchor"); !anchor.empty()) {
        frame.hasAnchor = true;
        frame.anchor = PointFromString(anchor);
    }
}

// --- Straight from the XML ---

using PlistElement = const rapidxml::xml_node<>*;
using PlistElements = std::unordered_map<std::string, PlistElement>;

/// Keys and values take turns. False when a key has no value.
static bool readElements(PlistElement dictionary, PlistElements& values) {
    for (PlistElement key = dictionary->first_node(); key;) {
        PlistElement value = key->next_sibling();
        if (!value) return false;
        values[key->value()] = value;
        key = value->next_sibling();
    }
    return true;
}

static std::string textOf(const PlistElements& values, const char* key) {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second->value();
}

/// The dictionaries of the frames and of what is said about the sheet, which the oldest format may lack. Tools write
/// them in any order; under other keys than the usual ones they are the first two.
static bool findDictionaries(PlistElement root, PlistElement& frames, PlistElement& metadata) {
    PlistElements values;
    readElements(root, values);
    if (values.contains("frames")) {
        frames = values["frames"];
        metadata = values["metadata"];
        return frames->name() == std::string_view("dict");
    }
    frames = root->first_node("dict");
    metadata = frames ? frames->next_sibling("dict") : nullptr;
    return metadata;
}

bool SpriteSheet::read(const std::string& fullPath) {
    std::vector<char> file = readXmlFileData(fullPath);
    if (const std::string_view bytes(file.data(), file.size() - 1); BinaryPlistReader::accepts(bytes)) {
        return read(readPlist(bytes).asValueMap()) && isKnownFormat();
    }
    rapidxml::xml_document<> document;
    if (!file.front() || !parseXml(document, file.data(), fullPath)) return false;
    PlistElement plist = document.first_node("plist");
    PlistElement root = plist ? plist->first_node("dict") : nullptr;
    PlistElement list = nullptr, metadata = nullptr;
    PlistElements information;
    if (!root || !findDictionaries(root, list, metadata)) return false;
    if (metadata && !readElements(metadata, information)) return false;
    format = std::atoi(textOf(information, "format").c_str());
    size = SizeFromString(textOf(information, "size"));
    texture = textOf(information, "textureFileName");
    if (!isKnownFormat()) return false;

    for (PlistElement key = list->first_node("key"); key; key = key->next_sibling("key")) {
        PlistElement dictionary = key->next_sibling();
        PlistElements values;
        if (!dictionary || !readElements(dictionary, values)) continue;
        Frame& frame = frames.emplace_back();
        frame.name = key->value();
        const auto text = [&](const char* name) { return textOf(values, name); };
        const auto flag = [&](const char* name) {
            return values.contains(name) && values[name]->name() == std::string_view("true");
        };
        readFrame(format, {text, flag, "Regenrate the .plist"}, frame);
    }
    return true;
}

// --- From a dictionary ---

static SpriteSheet::Frame readFrame(int format, const std::string& name, const ValueMap& values) {
    const auto text = [&](const char* key) { return valueOf(values, key).asString(); };
    const auto flag = [&](const char* key) { return valueOf(values, key).asBool(); };
    SpriteSheet::Frame frame;
    frame.name = name;
    readFrame(format, {text, flag, "Regenerate the .plist"}, frame);
    if (format != 3) return frame;
    if (values.contains("spriteSize")) frame.rect.size = SizeFromString(text("spriteSize"));
    for (const Value& alias : valueOf(values, "aliases").asValueVector()) frame.aliases.push_back(alias.asString());
    return frame;
}

bool SpriteSheet::read(const ValueMap& dictionary) {
    const Value& list = valueOf(dictionary, "frames");
    if (list.getType() != Value::Type::MAP) {
        logDebugError("Not a valid dictionary for sprite frames!");
        return false;
    }
    const ValueMap& metadata = valueOf(dictionary, "metadata").asValueMap();
    format = valueOf(metadata, "format").asInt();
    size = SizeFromString(valueOf(metadata, "size").asString());
    texture = valueOf(metadata, "textureFileName").asString();
    if (!isKnownFormat()) return true;
    for (const auto& [name, value] : list.asValueMap()) {
        if (value.getType() == Value::Type::MAP) frames.push_back(readFrame(format, name, value.asValueMap()));
    }
    return true;
}

std::string SpriteSheet::textureFile(const std::string& plist) const {
    if (!texture.empty()) return FileUtils::getInstance()->fullPathFromRelativeFile(texture, plist);
    const size_t slash = plist.find_last_of('/');
    const size_t dot = plist.find_last_of('.');
    const bool hasEnding = dot != std::string::npos && (slash == std::string::npos || dot > slash);
    return plist.substr(0, hasEnding ? dot : std::string::npos) + ".png";
}

}  // namespace engine
