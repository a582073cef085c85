#pragma once

#include <string>

#include "map/Cell.h"
#include "map/tmx/tileGid.h"
#include "math/Rect.h"

namespace engine {

/// A picture that holds tiles in rows. Lengths are pixels.
struct TMXTilesetInfo {
    std::string name;
    uint32_t firstGid = 0;
    Size tileSize;
    int spacing = 0;
    int margin = 0;
    std::string sourceImage;
    std::string originSourceImage;  // As the file names it.
    Size imageSize;                 // Known once a layer has loaded the picture.

    /// 0 when not even one tile fits.
    uint32_t columns() const {
        if (!(tileSize.width > 0 && tileSize.height > 0)) return 0;
        return std::max(truncated((imageSize.width - margin + spacing) / (tileSize.width + spacing)), 0);
    }

    /// y counts downwards. There must be a column.
    Rect tileRectForGID(uint32_t gid) const {
        const uint32_t id = (gid & TileGid::ID_BITS) - firstGid, inRow = columns();
        return {id % inRow * (tileSize.width + spacing) + margin, id / inRow * (tileSize.height + spacing) + margin,
                tileSize.width, tileSize.height};
    }
};

}  // namespace engine
