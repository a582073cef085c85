#pragma once

#include <optional>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "map/tiles/MapLayerTile.h"

namespace engine {

/// What a layer file says: the layer's size in pixels, then x, y, z and the picture's name of each tile.
class MapLayerInfo {
public:
    static constexpr int mostRowsAndColumns = 100;

    /// In a grid file the numbers of columns and rows follow the size, and tiles are listed row by row. In the other
    /// kind each name has two digits of the row and two of the column before its extension.
    /// Nothing when a name or a place is unusable.
    static std::optional<MapLayerInfo> parse(std::string_view text, bool isGrid);

    /// Of a name that is listed twice, the last.
    std::optional<uint32_t> indexOf(const std::string& name) const;
    /// Null for a place without a tile.
    const MapLayerTile* tileAt(int row, int column) const;

    int width = 0;
    int height = 0;
    int columns = 0;
    int rows = 0;
    std::vector<MapLayerTile> tiles;  // In the order of the file.
    // Of the first tile's name.
    std::string namePrefix;
    std::string extension;

private:
    bool takeNameParts(const std::string& name);
    void placeByName(MapLayerTile& tile) const;
    bool add(MapLayerTile tile);
    void deriveExtents();

    std::unordered_map<std::string, uint32_t> _indexByName;
    std::vector<int> _indexByPlace;  // Row by row; -1 without a tile.
};

}  // namespace engine
