#pragma once

#include <optional>
#include <string_view>

#include "base/Vector.h"
#include "map/tmx/TMXLayerInfo.h"
#include "map/tmx/TMXObjectGroup.h"
#include "map/tmx/TMXTilesetInfo.h"

namespace engine {

enum class TMXOrientation { ORTHOGONAL, HEXAGONAL, ISOMETRIC, STAGGERED };

/// All that a TMX document says, in its order.
struct TMXMapInfo {
    // Nothing for a document without a "map" element.
    static std::optional<TMXMapInfo> create(const std::string& file);
    /// Pictures and tileset files are looked for in `resourcePath`.
    static std::optional<TMXMapInfo> createFromString(std::string_view text, const std::string& resourcePath);

    TMXOrientation orientation = TMXOrientation::ORTHOGONAL;
    Size mapSize;   // In tiles.
    Size tileSize;  // In pixels.
    std::vector<TMXLayerInfo> layers;
    std::vector<TMXTilesetInfo> tilesets;
    Vector<TMXObjectGroup*> objectGroups;
    ValueMap properties;
    ValueMapIntKey tileProperties;  // A ValueMap for each GID that has some.
};

}  // namespace engine
