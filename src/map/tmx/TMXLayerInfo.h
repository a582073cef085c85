#pragma once

#include <cstdint>

#include "base/Value.h"
#include "math/Vec2.h"

namespace engine {

/// What a TMX file says of one layer of tiles.
struct TMXLayerInfo {
    static constexpr int64_t mostTiles = 4096 * 4096;

    std::string name;
    int columns = 0;
    int rows = 0;
    /// GIDs, row by row from the top left; none when the file's data is unusable.
    std::vector<uint32_t> tiles;
    /// Why there are none, for the log.
    const char* flaw = "its data is missing or damaged";
    bool visible = true;
    uint8_t opacity = 255;
    Vec2 offset;  // In tiles.
    ValueMap properties;

    /// 0 for a size that no layer may have.
    size_t tileCount() const {
        const int64_t count = int64_t{columns} * rows;
        return columns > 0 && rows > 0 && count <= mostTiles ? count : 0;
    }
};

}  // namespace engine
