#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "base/ByteReader.h"
#include "renderer/image/Bitmap.h"

namespace engine {

/// How a texture file packs the pixels of each level.
struct LevelPacking {
    /// Bytes that a level of this size takes in the file.
    std::function<int64_t(int width, int height)> packedSize;
    /// Writes pixels of the picture's format; without it the levels stay as they are.
    std::function<void(const uint8_t* packed, int width, int height, uint8_t* pixels)> decode;
};

/// Bytes of a level made of blocks. Blocks at the right and bottom edges may reach beyond the picture.
inline int64_t blocksSize(int width, int height, int blockSize) {
    return (width + 3ll) / 4 * ((height + 3ll) / 4) * blockSize;
}

/// Reads up to `count` levels, from the picture's size down to one pixel, each behind `gap` other bytes. All must be
/// there whole. Without a count, it reads those that are.
bool readLevels(ByteReader& reader, const LevelPacking& packing, std::optional<uint32_t> count, size_t gap,
                Bitmap& bitmap);

}  // namespace engine
