#pragma once

#include "map/tmx/TMXMapInfo.h"
#include "scene/Node.h"

namespace engine::experimental {

class TMXLayer;

/// A TMX map: a child for each visible layer that has tiles, and the objects and properties to look up. It is as large
/// as its largest layer.
class TMXTiledMap : public Node {
public:
    // Null for what is no TMX document.
    static TMXTiledMap* create(const std::string& file);
    static TMXTiledMap* createFromString(std::string_view text, const std::string& resourcePath);
    std::string getDescription() const override;

    /// In tiles.
    const Size& getMapSize() const { return _info.mapSize; }
    /// In pixels.
    const Size& getTileSize() const { return _info.tileSize; }
    const Vector<TMXObjectGroup*>& getObjectGroups() const { return _info.objectGroups; }
    const ValueMap& getProperties() const { return _info.properties; }

    // Null, or empty, for what the map doesn't have.
    TMXLayer* getLayer(const std::string& name) const;
    TMXObjectGroup* getObjectGroup(const std::string& name) const;
    Value getProperty(const std::string& name) const;
    Value getTilePropertiesForGID(int gid) const;

private:
    explicit TMXTiledMap(TMXMapInfo info) : _info(std::move(info)) {}
    static TMXTiledMap* buildFromMapInfo(std::optional<TMXMapInfo> info);
    TMXLayer* createLayerFromInfo(TMXLayerInfo layer) const;

    TMXMapInfo _info;  // Without its layers: the children have those.
};

}  // namespace engine::experimental
