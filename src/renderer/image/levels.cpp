#include "renderer/image/levels.h"

#include <algorithm>
#include <cstdlib>

namespace engine {

struct PackedLevel {
    const uint8_t* bytes;
    int width;
    int height;
    int64_t size;
};

static std::vector<PackedLevel> findLevels(ByteReader& reader, const LevelPacking& packing,
                                           std::optional<uint32_t> count, size_t gap, int width, int height) {
    constexpr uint32_t mostLevels = 16;
    std::vector<PackedLevel> levels;
    for (uint32_t i = 0; i < std::clamp(count.value_or(mostLevels), 1u, mostLevels); ++i) {
        const int64_t size = packing.packedSize(width, height);
        reader.skip(gap);
        const uint8_t* bytes = reader.take(size);
        if (!bytes && count) return {};
        if (!bytes) break;
        levels.push_back({bytes, width, height, size});
        if (width == 1 && height == 1) break;
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    return levels;
}

bool readLevels(ByteReader& reader, const LevelPacking& packing, std::optional<uint32_t> count, size_t gap,
                Bitmap& bitmap) {
    // Beyond any graphics card, and small enough that no product below overflows.
    constexpr int longestSide = 1 << 16;
    const PixelFormatInfo* info = getPixelFormatInfo(bitmap.format);
    if (!info || bitmap.width < 1 || bitmap.width > longestSide) return false;
    if (bitmap.height < 1 || bitmap.height > longestSide) return false;

    const std::vector<PackedLevel> levels = findLevels(reader, packing, count, gap, bitmap.width, bitmap.height);
    const auto sizeOf = [&](const PackedLevel& level) {
        return packing.decode ? static_cast<int64_t>(level.width) * level.height * info->bitsPerPixel / 8 : level.size;
    };
    int64_t total = 0;
    for (const PackedLevel& level : levels) total += sizeOf(level);
    if (levels.empty() || total > INT32_MAX) return false;

    auto* pixels = static_cast<unsigned char*>(std::malloc(total));
    if (!pixels) return false;
    bitmap.pixels.fastSet(pixels, total);
    for (const PackedLevel& level : levels) {
        if (packing.decode) {
            packing.decode(level.bytes, level.width, level.height, pixels);
        } else {
            std::memcpy(pixels, level.bytes, level.size);
        }
        bitmap.levelSizes.push_back(static_cast<int32_t>(sizeOf(level)));
        pixels += sizeOf(level);
    }
    return true;
}

}  // namespace engine
