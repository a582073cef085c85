#pragma once

#include <vector>

#include "base/Data.h"
#include "renderer/image/PixelFormat.h"

namespace engine {

/// What a codec makes of a file, and what an encoder writes: pixels row by row, the top row first.
struct Bitmap {
    Data pixels;
    int width = 0;
    int height = 0;
    PixelFormat format = PixelFormat::NONE;
    /// The colours are already multiplied by alpha.
    bool premultipliedAlpha = true;
    /// The sizes in bytes of the levels, which follow one another in `pixels`; empty for files that know no levels.
    std::vector<int32_t> levelSizes;

    /// Makes room for the pixels of one level, uninitialised. `mostPixels` is what the file can hold at best: a size
    /// beyond that is a damaged header, and gets no memory.
    bool allocate(int64_t mostPixels);

    size_t pixelCount() const { return static_cast<size_t>(width) * height; }
};

/// For files that can describe a plain picture of any size in no bytes at all.
constexpr int64_t largestPlainBitmap = 4096 * 4096;

}  // namespace engine
