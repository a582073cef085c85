#include "scene/SpriteSheet.h"

#include <cmath>
#include <cstdlib>
#include <unordered_map>

#include "base/log.h"
#include "base/utils.h"
#include "files/FileUtils.h"
#include "files/parseXml.h"
#include "files/readXmlFileData.h"
#include "math/geometryStrings.h"
#include "scene/Director.h"

namespace engine {

static constexpr int lastFormat = 3;

/// A frame's values by key, however the list was read.
struct FrameValues {
    std::function<std::string(const char* key)> text;
    std::function<bool(const char* key)> flag;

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

/// The lists count y downwards, which turns the triangles round.
static std::vector<int> turned(std::vector<int> triangles) {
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
            logDebug("engine: WARNING: originalWidth/Height not found on the SpriteFrame. AnchorPoint won't work as "
                     "expected. Regenrate the .plist");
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
        frame.triangles = turned(parseIntegerList(values.text("triangles")));
    }
    if (const std::string anchor = values.text("anchor"); !anchor.empty()) {
        frame.hasAnchor = true;
        frame.anchor = PointFromString(anchor);
    }
}

// --- Straight from the XML ---

using Element = const rapidxml::xml_node<>*;
using Elements = std::unordered_map<std::string, Element>;

/// Keys and values take turns. False when a key has no value.
static bool readElements(Element dictionary, Elements& values) {
    for (Element key = dictionary->first_node(); key;) {
        Element value = key->next_sibling();
        if (!value) return false;
        values[key->value()] = value;
        key = value->next_sibling();
    }
    return true;
}

static std::string textOf(const Elements& values, const char* key) {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second->value();
}

bool SpriteSheet::read(const std::string& fullPath) {
    std::vector<char> text = readXmlFileData(fullPath);
    rapidxml::xml_document<> document;
    if (!text.front() || !parseXml(document, text.data(), fullPath)) return false;
    Element plist = document.first_node("plist");
    Element root = plist ? plist->first_node("dict") : nullptr;
    Element list = root ? root->first_node("dict") : nullptr;
    Element metadata = list ? list->next_sibling("dict") : nullptr;
    Elements information;
    if (!metadata || !readElements(metadata, information)) return false;
    format = std::atoi(textOf(information, "format").c_str());
    size = SizeFromString(textOf(information, "size"));
    texture = textOf(information, "textureFileName");
    if (format < 0 || format > lastFormat) return false;

    for (Element key = list->first_node("key"); key; key = key->next_sibling("key")) {
        Element dictionary = key->next_sibling();
        Elements values;
        if (!dictionary || !readElements(dictionary, values)) continue;
        Frame& frame = frames.emplace_back();
        frame.name = key->value();
        readFrame(format,
                  {[&](const char* name) { return textOf(values, name); },
                   [&](const char* name) { return values.contains(name) && values[name]->name() == std::string("true"); }},
                  frame);
    }
    return true;
}

// --- From a dictionary ---

static const Value* find(const ValueMap& map, const char* key, Value::Type type) {
    const auto found = map.find(key);
    return found != map.end() && found->second.getType() == type ? &found->second : nullptr;
}

bool SpriteSheet::read(const ValueMap& dictionary) {
    const Value* list = find(dictionary, "frames", Value::Type::MAP);
    if (!list) {
        logDebugError("Not a valid dictionary for sprite frames!");
        return false;
    }
    if (const Value* metadata = find(dictionary, "metadata", Value::Type::MAP)) {
        const ValueMap& information = metadata->asValueMap();
        const auto get = [&](const char* key) {
            const auto found = information.find(key);
            return found == information.end() ? Value() : found->second;
        };
        format = get("format").asInt();
        size = SizeFromString(get("size").asString());
        texture = get("textureFileName").asString();
    }
    if (format < 0 || format > lastFormat) return true;
    for (const auto& [name, value] : list->asValueMap()) {
        if (value.getType() != Value::Type::MAP) continue;
        const ValueMap& values = value.asValueMap();
        Frame& frame = frames.emplace_back();
        frame.name = name;
        const auto get = [&](const char* key) {
            const auto found = values.find(key);
            return found == values.end() ? Value() : found->second;
        };
        readFrame(format,
                  {[&](const char* key) { return get(key).asString(); }, [&](const char* key) { return get(key).asBool(); }},
                  frame);
        if (format != 3) continue;
        frame.rect.size = SizeFromString(get("spriteSize").asString());
        if (const Value* aliases = find(values, "aliases", Value::Type::VECTOR)) {
            for (const Value& alias : aliases->asValueVector()) frame.aliases.push_back(alias.asString());
        }
    }
    return true;
}

std::string SpriteSheet::texturePath(const std::string& listPath) const {
    if (!texture.empty()) return FileUtils::getInstance()->fullPathFromRelativeFile(texture, listPath);
    const size_t slash = listPath.find_last_of('/');
    const size_t dot = listPath.find_last_of('.');
    const bool hasEnding = dot != std::string::npos && (slash == std::string::npos || dot > slash);
    return listPath.substr(0, hasEnding ? dot : std::string::npos) + ".png";
}

bool makePolygon(PolygonInfo& polygon, const Size& textureSize, const Size& spriteSize, const std::vector<int>& vertices,
                 const std::vector<int>& verticesUV, const std::vector<int>& triangles, bool etcHalf) {
    const size_t count = vertices.size() / 2;
    if (verticesUV.size() < count * 2 || count > 65536 || textureSize.width <= 0 || textureSize.height <= 0) return false;
    const float scale = Director::getInstance()->getContentScaleFactor();
    std::vector<TexturedVertex> mesh(count);
    for (size_t i = 0; i < count; ++i) {
        const float x = static_cast<float>(vertices[i * 2]), y = static_cast<float>(vertices[i * 2 + 1]);
        const float u = static_cast<float>(verticesUV[i * 2]), v = static_cast<float>(verticesUV[i * 2 + 1]);
        mesh[i] = {{x / scale, (spriteSize.height - y) / scale, 0},
                   Color4B::WHITE,
                   {u / textureSize.width, v / textureSize.height * (etcHalf ? 0.5f : 1)}};
    }
    std::vector<uint16_t> indices;
    for (const int index : triangles) {
        if (index < 0 || index > 65535) return false;
        indices.push_back(static_cast<uint16_t>(index));
    }
    polygon.rect = {{0, 0}, spriteSize};
    return polygon.setMesh(std::move(mesh), std::move(indices));
}

}  // namespace engine
