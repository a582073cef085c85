#include "map/tmx/TMXTiledMap.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "base/valueOf.h"
#include "map/tmx/TMXLayer.h"

namespace engine::experimental {

TMXTiledMap* TMXTiledMap::create(const std::string& file) {
    TMXTiledMap* map = buildFromMapInfo(TMXMapInfo::create(file));
    if (!map) log("Error: \"%s\" is missing, or is no TMX map", file.c_str());
    return map;
}

TMXTiledMap* TMXTiledMap::createFromString(std::string_view text, const std::string& resourcePath) {
    return buildFromMapInfo(TMXMapInfo::createFromString(text, resourcePath));
}

TMXTiledMap* TMXTiledMap::buildFromMapInfo(std::optional<TMXMapInfo> info) {
    if (!info) return nullptr;
    std::vector<TMXLayerInfo> layers = std::exchange(info->layers, {});
    std::erase_if(layers, [](const TMXLayerInfo& layer) { return !layer.visible; });
    auto* map = autoreleased(new TMXTiledMap(std::move(*info)));
    for (int index = 0; index < std::ssize(layers); ++index) {
        TMXLayer* layer = map->createLayerFromInfo(std::move(layers[index]));
        if (!layer) continue;
        map->addChild(layer, index, index);
        const Size &before = map->getContentSize(), &added = layer->getContentSize();
        map->setContentSize({std::max(before.width, added.width), std::max(before.height, added.height)});
    }
    return map;
}

TMXLayer* TMXTiledMap::createLayerFromInfo(TMXLayerInfo layer) const {
    if (layer.tiles.empty()) {
        log("Error: the TMX layer \"%s\" is left out: %s", layer.name.c_str(), layer.flaw);
        return nullptr;
    }
    uint32_t highest = 0;
    for (const uint32_t gid : layer.tiles) highest = std::max(highest, gid & TileGid::ID_BITS);
    // A layer has one picture: that of the last tileset which one of its tiles reaches.
    const auto tileset = std::find_if(_info.tilesets.rbegin(), _info.tilesets.rend(),
                                      [highest](const TMXTilesetInfo& set) { return highest >= set.firstGid; });
    if (highest == 0 || tileset == _info.tilesets.rend()) return nullptr;
    const auto isOfAnother = [&](uint32_t gid) { return gid != 0 && (gid & TileGid::ID_BITS) < tileset->firstGid; };
    if (std::ranges::any_of(layer.tiles, isOfAnother)) {
        log("Error: the TMX layer \"%s\" has tiles of several tilesets: all but the last tileset's look wrong",
            layer.name.c_str());
    }
    return TMXLayer::create(*tileset, std::move(layer), _info);
}

std::string TMXTiledMap::getDescription() const {
    return StringUtils::format("<FastTMXTiledMap | Tag = %d, Layers = %d", _tag, static_cast<int>(_children.size()));
}

TMXLayer* TMXTiledMap::getLayer(const std::string& name) const {
    for (Node* child : _children) {
        auto* layer = dynamic_cast<TMXLayer*>(child);
        if (layer && layer->getLayerName() == name) return layer;
    }
    return nullptr;
}

TMXObjectGroup* TMXTiledMap::getObjectGroup(const std::string& name) const {
    for (TMXObjectGroup* group : _info.objectGroups) {
        if (group->getGroupName() == name) return group;
    }
    return nullptr;
}

Value TMXTiledMap::getProperty(const std::string& name) const {
    return valueOf(_info.properties, name);
}

Value TMXTiledMap::getTilePropertiesForGID(int gid) const {
    const auto found = _info.tileProperties.find(gid);
    return found == _info.tileProperties.end() ? Value() : found->second;
}

}  // namespace engine::experimental
