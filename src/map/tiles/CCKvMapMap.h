#pragma once

#include <map>

#include "map/tiles/MapLayerInfo.h"
#include "scene/Node.h"

namespace engine {

class CCKvMap;

/// One plane of the map's pictures. Only the tiles in view, and those that are about to come into it, have a texture
/// and a node.
class CCKvMapMap : public Node {
public:
    static CCKvMapMap* create();
    /// A path that ends in "x" names a grid file.
    bool loadLayerFile(const std::string& path);
    void setMap(CCKvMap* map) { _map = map; }

    const MapLayerInfo& getInfo() const { return _info; }
    const std::string& getNamePrefix() const { return _info.namePrefix; }
    // In pixels.
    int getWidth() const { return _info.width; }
    int getHeight() const { return _info.height; }
    /// In the map's space.
    Size getScaledSize() const { return {_info.width * _scaleX, _info.height * _scaleX}; }
    /// Null for a name that the layer doesn't list.
    const MapLayerTile* findTile(const std::string& name) const;
    int getTargetCount() const;
    /// Those of them that are in view.
    int getRenderedTargetCount() const;

    /// Asks for the tiles that are near the view while the layer stands there in the window, and drops the others.
    void updateTiles(const Vec2& position);
    /// Shows the tile, if the layer lists it and the tile loader holds its picture.
    void attachTileByName(const std::string& name);
    /// By its place in the file.
    void unloadTileAt(int index);
    void unloadTilesExcept(const std::map<std::string, bool>& names);
    void unloadAllTiles() { unloadTilesExcept({}); }

    /// Off: nothing is drawn, and no tile is waited for.
    void setCanVisit(bool canVisit);
    bool getCanVisit() const { return _canVisit; }
    /// Loads at once what would be missed in this frame.
    void update(float dt) override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

private:
    /// The tile loader serves one map; the layers of others leave it alone.
    bool isServed() const;
    void updateVisibility(const Vec2& position);
    void attachTile(MapLayerTile& tile);
    void unloadTile(MapLayerTile& tile);

    CCKvMap* _map = nullptr;  // It clears this when it dies.
    MapLayerInfo _info;
    bool _canVisit = true;
    bool _updatingTiles = false;
};

}  // namespace engine
