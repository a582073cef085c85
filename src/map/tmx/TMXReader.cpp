#include "map/tmx/TMXReader.h"

#include <algorithm>
#include <filesystem>
#include <sstream>

#include "base/ZipUtils.h"
#include "base/base64.h"
#include "base/log.h"
#include "base/valueOf.h"
#include "files/FileUtils.h"
#include "files/SAXParser.h"
#include "scene/Director.h"

namespace engine {

static std::string textOf(const ValueMap& attributes, const char* name) {
    return valueOf(attributes, name).asString();
}
static int intOf(const ValueMap& attributes, const char* name) {
    return valueOf(attributes, name).asInt();
}
static float floatOf(const ValueMap& attributes, const char* name) {
    return valueOf(attributes, name).asFloat();
}
static Size tileSizeOf(const ValueMap& attributes) {
    return {floatOf(attributes, "tilewidth"), floatOf(attributes, "tileheight")};
}

static std::string normalised(const std::string& path) {
    return std::filesystem::path(path).lexically_normal();
}

TMXReader::TMXReader(std::string folder, const std::string& path)
    : _folder(std::move(folder)), _openFiles{normalised(path)} {}

std::optional<TMXMapInfo> TMXReader::read(std::string_view text) {
    if (!text.empty()) SAXParser(*this).parse(text);
    if (!_hasMap) return std::nullopt;
    return std::move(_map);
}

void TMXReader::startElement(const char* name, const char** attributes) {
    static constexpr std::pair<std::string_view, void (TMXReader::*)(const ValueMap&)> starts[] = {
        {"tile", &TMXReader::startTile},
        {"map", &TMXReader::startMap},
        {"tileset", &TMXReader::startTileset},
        {"image", &TMXReader::startImage},
        {"layer", &TMXReader::startLayer},
        {"data", &TMXReader::startData},
        {"object", &TMXReader::startObject},
        {"objectgroup", &TMXReader::startObjectGroup},
        {"property", &TMXReader::startProperty},
        {"polygon", &TMXReader::startPolygon},
        {"polyline", &TMXReader::startPolyline},
        {"group", &TMXReader::startGroup},
        {"chunk", &TMXReader::startChunk},
        {"imagelayer", &TMXReader::startImageLayer},
        {"tileoffset", &TMXReader::startTileOffset},
    };
    for (const auto& [element, start] : starts) {
        if (element != name) continue;
        ValueMap values;
        for (; *attributes; attributes += 2) values.emplace(attributes[0], attributes[1]);
        return (this->*start)(values);
    }
}

void TMXReader::endElement(const char* name) {
    const std::string_view element = name;
    if (element == "data") endData();
    if (element == "tileset") _inTileset = false;
    if (element == "property") _property = nullptr;
    if (element == "group" && !_groups.empty()) _groups.pop_back();
    if (element == "map" || element == "layer" || element == "objectgroup" || element == "object") {
        _parent = Parent::NONE;
    }
}

void TMXReader::textHandler(std::string_view text) {
    if (_property) *_property = std::string(text);
    if (_encoding >= Encoding::BASE64) _text += text;
}

void TMXReader::reportUnshown(const char* what) {
    if (!_unshown.insert(what).second) return;
    log("Warning: the TMX map \"%s\" has %s, which isn't shown as in the editor", _openFiles[0].c_str(), what);
}

void TMXReader::startMap(const ValueMap& attributes) {
    static constexpr std::string_view orientations[] = {"orthogonal", "hexagonal", "isometric", "staggered"};
    const auto named = std::ranges::find(orientations, textOf(attributes, "orientation"));
    if (named != std::end(orientations)) _map.orientation = static_cast<TMXOrientation>(named - orientations);
    _map.mapSize = {floatOf(attributes, "width"), floatOf(attributes, "height")};
    _map.tileSize = tileSizeOf(attributes);
    if (_map.orientation == TMXOrientation::STAGGERED) reportUnshown("a staggered grid");
    if (_map.orientation == TMXOrientation::HEXAGONAL) reportUnshown("a hexagonal grid");
    _hasMap = true;
    _parent = Parent::MAP;
}

// --- Tilesets ---

void TMXReader::startTileset(const ValueMap& attributes) {
    const uint32_t firstGid = _firstGidOfFile.value_or(std::max(intOf(attributes, "firstgid"), 0));
    const std::string source = textOf(attributes, "source");
    if (!source.empty()) return readTilesetFile(source, firstGid);
    TMXTilesetInfo& tileset = _map.tilesets.emplace_back();
    tileset.name = textOf(attributes, "name");
    tileset.firstGid = firstGid;
    tileset.tileSize = tileSizeOf(attributes);
    tileset.spacing = intOf(attributes, "spacing");
    tileset.margin = intOf(attributes, "margin");
    _inTileset = true;
    _parent = Parent::NONE;
}

void TMXReader::readTilesetFile(const std::string& source, uint32_t firstGid) {
    const std::string path = FileUtils::getInstance()->fullPathForFilename(_folder + source);
    if (std::ranges::count(_openFiles, normalised(path))) {
        return log("Error: the TMX tileset \"%s\" names itself", source.c_str());
    }
    _openFiles.push_back(normalised(path));
    _firstGidOfFile = firstGid;
    if (!SAXParser(*this).parseFile(path)) log("Error: the TMX tileset \"%s\" can't be read", source.c_str());
    _firstGidOfFile.reset();
    _openFiles.pop_back();
}

void TMXReader::startImage(const ValueMap& attributes) {
    // That of an image layer isn't the last tileset's.
    if (!_inTileset) return;
    if (_parent == Parent::TILE) return reportUnshown("a tileset of single pictures");
    if (attributes.contains("trans")) reportUnshown("a transparent colour");
    TMXTilesetInfo& tileset = _map.tilesets.back();
    tileset.originSourceImage = textOf(attributes, "source");
    tileset.sourceImage = _folder + tileset.originSourceImage;
}

void TMXReader::startTile(const ValueMap& attributes) {
    if (_parent == Parent::LAYER) {
        TMXLayerInfo& layer = _map.layers.back();
        if (_encoding != Encoding::ELEMENTS || layer.tiles.size() >= layer.tileCount()) return;
        layer.tiles.push_back(static_cast<uint32_t>(std::strtoull(textOf(attributes, "gid").c_str(), nullptr, 10)));
    } else if (!_map.tilesets.empty()) {
        _parentGid = static_cast<int>(_map.tilesets.back().firstGid + intOf(attributes, "id"));
        _map.tileProperties[_parentGid] = ValueMap();
        _parent = Parent::TILE;
    }
}

// --- Layers ---

TMXReader::Look TMXReader::lookOf(const ValueMap& attributes) {
    if (attributes.contains("tintcolor")) reportUnshown("a tint");
    if (floatOf(attributes, "offsetx") != 0 || floatOf(attributes, "offsety") != 0) {
        reportUnshown("a layer or a group with an offset");
    }
    Look look = _groups.empty() ? Look() : _groups.back();
    if (attributes.contains("visible")) look.visible &= attributes.at("visible").asBool();
    if (attributes.contains("opacity")) look.opacity *= floatOf(attributes, "opacity");
    return look;
}

void TMXReader::startLayer(const ValueMap& attributes) {
    TMXLayerInfo& layer = _map.layers.emplace_back();
    layer.name = textOf(attributes, "name");
    layer.columns = truncated(floatOf(attributes, "width"));
    layer.rows = truncated(floatOf(attributes, "height"));
    if (layer.tileCount() == 0) layer.flaw = "it has no size, or is too large";
    const Look look = lookOf(attributes);
    layer.visible = look.visible;
    layer.opacity = static_cast<uint8_t>(truncated(255.0 * look.opacity));
    layer.offset = {floatOf(attributes, "x"), floatOf(attributes, "y")};
    _parent = Parent::LAYER;
}

void TMXReader::startData(const ValueMap& attributes) {
    _encoding = Encoding::NONE;
    _text.clear();
    if (_parent != Parent::LAYER) return;
    TMXLayerInfo& layer = _map.layers.back();
    layer.tiles.clear();
    const std::string encoding = textOf(attributes, "encoding"), compression = textOf(attributes, "compression");
    if (encoding.empty()) {
        _encoding = Encoding::ELEMENTS;
    } else if (encoding != "base64") {
        layer.flaw = "its data is saved as CSV, not as Base64 or XML";
    } else if (compression.empty()) {
        _encoding = Encoding::BASE64;
    } else if (compression == "gzip" || compression == "zlib") {
        _encoding = Encoding::BASE64_COMPRESSED;
    } else {
        layer.flaw = "its data is compressed, but not with zlib or gzip";
    }
}

/// A piece of a layer that has no end.
void TMXReader::startChunk(const ValueMap&) {
    if (_parent != Parent::LAYER) return;
    _encoding = Encoding::NONE;
    _map.layers.back().flaw = "the map is infinite";
}

static Data inflated(const Data& packed, size_t expectedSize) {
    Data data;
    if (packed.isNull()) return data;
    unsigned char* bytes = nullptr;
    const int64_t size = ZipUtils::inflateMemoryWithHint(packed.getBytes(), packed.getSize(), &bytes, expectedSize);
    data.fastSet(bytes, size);
    return data;
}

void TMXReader::endData() {
    const Encoding encoding = std::exchange(_encoding, Encoding::NONE);
    if (encoding == Encoding::NONE) return;
    TMXLayerInfo& layer = _map.layers.back();
    if (encoding == Encoding::ELEMENTS) {
        // Tiles that aren't listed are empty.
        if (!layer.tiles.empty()) layer.tiles.resize(layer.tileCount());
        return;
    }
    const size_t size = layer.tileCount() * sizeof(uint32_t);
    if (size == 0) return;
    Data data = base64Decoded(_text);
    if (encoding == Encoding::BASE64_COMPRESSED) data = inflated(data, size);
    if (data.text().size() < size) return;
    layer.tiles.resize(layer.tileCount());
    std::memcpy(layer.tiles.data(), data.getBytes(), size);
}

// --- Objects ---

void TMXReader::startObjectGroup(const ValueMap& attributes) {
    const auto group = RefPtr<TMXObjectGroup>::adopt(new TMXObjectGroup);
    group->setGroupName(textOf(attributes, "name"));
    group->setPositionOffset(
        {floatOf(attributes, "x") * _map.tileSize.width, floatOf(attributes, "y") * _map.tileSize.height});
    _map.objectGroups.pushBack(group);
    _parent = Parent::OBJECT_GROUP;
}

void TMXReader::startObject(const ValueMap& attributes) {
    if (_map.objectGroups.empty()) return;
    TMXObjectGroup* group = _map.objectGroups.back();
    const auto whole = [&](const char* name) { return static_cast<float>(intOf(attributes, name)); };
    const float scale = Director::getInstance()->getContentScaleFactor();
    const float top = _map.mapSize.height * _map.tileSize.height;
    ValueMap object;
    for (const char* name : {"name", "type", "gid"}) object[name] = valueOf(attributes, name);
    object["x"] = (whole("x") + group->getPositionOffset().x) / scale;
    object["y"] = (top - whole("y") - group->getPositionOffset().y - whole("height")) / scale;
    object["width"] = whole("width") / scale;
    object["height"] = whole("height") / scale;
    group->getObjects().emplace_back(std::move(object));
    _parent = Parent::OBJECT;
}

ValueMap* TMXReader::lastObject() {
    if (_map.objectGroups.empty() || _map.objectGroups.back()->getObjects().empty()) return nullptr;
    return &_map.objectGroups.back()->getObjects().back().asValueMap();
}

void TMXReader::addPoints(const char* key, const ValueMap& attributes) {
    ValueMap* object = lastObject();
    if (!object) return;
    const Vec2& offset = _map.objectGroups.back()->getPositionOffset();
    ValueVector points;
    std::istringstream pairs(textOf(attributes, "points"));
    for (std::string pair; std::getline(pairs, pair, ' ');) {
        std::istringstream numbers(pair);
        ValueMap point;
        for (const auto& [axis, shift] : {std::pair("x", offset.x), std::pair("y", offset.y)}) {
            std::string number;
            if (std::getline(numbers, number, ',')) point[axis] = truncated(Value(number).asInt()) + truncated(shift);
        }
        points.emplace_back(std::move(point));
    }
    if (!points.empty()) (*object)[key] = std::move(points);
}

ValueMap* TMXReader::propertiesOfParent() {
    switch (_parent) {
        case Parent::NONE:
            return nullptr;
        case Parent::MAP:
            return &_map.properties;
        case Parent::LAYER:
            return &_map.layers.back().properties;
        case Parent::OBJECT_GROUP:
            return &_map.objectGroups.back()->getProperties();
        case Parent::OBJECT:
            return lastObject();
        case Parent::TILE:
            return &_map.tileProperties[_parentGid].asValueMap();
    }
    return nullptr;
}

void TMXReader::startProperty(const ValueMap& attributes) {
    ValueMap* properties = propertiesOfParent();
    if (!properties) return;
    const auto [property, isNew] = properties->emplace(textOf(attributes, "name"), Value());
    // Of two with one name, objects and tiles take the last; the others keep the first.
    if (!isNew && _parent != Parent::OBJECT && _parent != Parent::TILE) return;
    property->second = valueOf(attributes, "value");
    // One of several lines stands between the tags.
    if (!attributes.contains("value")) _property = &property->second;
}

}  // namespace engine
