#pragma once

#include <vector>

#include "base/Data.h"
#include "renderer/PixelFormat.h"

namespace engine {

/// What a codec makes of a file, and what an encoder writes: pixels row by row, the top row first.
struct Picture {
    Data pixels;
    int width = 0;
    int height = 0;
    PixelFormat format = PixelFormat::NONE;
    /// The colours are already multiplied by alpha.
    bool premultipliedAlpha = true;
    /// The sizes in bytes of the levels, which follow one another in `pixels`; empty for files that know no levels.
    std::vector<int32_t> levelSizes;
};

}  // namespace engine
