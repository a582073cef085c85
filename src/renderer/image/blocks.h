#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

namespace engine {

// What the S3TC and ATC formats share: pictures of 4 × 4 blocks. A block holds two colours, from which it makes four,
// two bits a pixel that pick one of them, and in some formats the alphas before all that. A decoded pixel is one
// number, red lowest, so that its bytes are R, G, B, A.

using BlockPixels = std::array<uint32_t, 16>;

/// One of the two colours a block is made from, its channels widened to 8 bits.
struct EndColour {
    uint32_t red;
    uint32_t green;
    uint32_t blue;

    static constexpr uint32_t fiveBits(uint32_t value) { return (value & 31) << 3; }
    static constexpr uint32_t sixBits(uint32_t value) { return (value & 63) << 2 | (value & 63) >> 4; }
    static EndColour from565(uint32_t packed) {
        return {fiveBits(packed >> 11), sixBits(packed >> 5), fiveBits(packed)};
    }
    uint32_t withAlpha(uint32_t alpha) const { return red | green << 8 | blue << 16 | alpha << 24; }
};

/// The colour a third of the way from `near` to `far`.
inline EndColour third(const EndColour& near, const EndColour& far) {
    const auto mix = [](uint32_t near, uint32_t far) { return (2 * near + far) * 21 >> 6; };
    return {mix(near.red, far.red), mix(near.green, far.green), mix(near.blue, far.blue)};
}

enum class AlphaBlock { None, Explicit, Interpolated };

/// Four bits a pixel are the alpha itself.
inline void addExplicitAlpha(uint64_t packed, BlockPixels& pixels) {
    for (uint32_t& pixel : pixels) {
        pixel |= static_cast<uint32_t>(packed & 15) * 17 << 24;
        packed >>= 4;
    }
}

/// Three bits a pixel pick one of eight alphas made from the two in front.
inline void addInterpolatedAlpha(uint64_t packed, BlockPixels& pixels) {
    const uint32_t first = packed & 255, last = packed >> 8 & 255;
    std::array<uint32_t, 8> alphas{first, last, 0, 0, 0, 0, 0, 255};
    const uint32_t steps = first > last ? 7 : 5;
    for (uint32_t i = 1; i < steps; ++i) alphas[i + 1] = ((steps - i) * first + i * last) / steps;

    packed >>= 16;
    for (uint32_t& pixel : pixels) {
        pixel |= alphas[packed & 7] << 24;
        packed >>= 3;
    }
}

/// `makeColours(first, last, alpha)` gives a block's four colours from its two packed ones.
template <typename MakeColours>
void decodeBlock(const uint8_t* packed, AlphaBlock alphaBlock, MakeColours makeColours, BlockPixels& pixels) {
    uint64_t alphas = 0;
    if (alphaBlock != AlphaBlock::None) {
        std::memcpy(&alphas, packed, 8);
        packed += 8;
    }
    uint16_t ends[2];
    uint32_t indices;
    std::memcpy(ends, packed, 4);
    std::memcpy(&indices, packed + 4, 4);

    const std::array<uint32_t, 4> colours = makeColours(ends[0], ends[1], alphaBlock);
    for (uint32_t& pixel : pixels) {
        pixel = colours[indices & 3];
        indices >>= 2;
    }
    if (alphaBlock == AlphaBlock::Explicit) addExplicitAlpha(alphas, pixels);
    if (alphaBlock == AlphaBlock::Interpolated) addInterpolatedAlpha(alphas, pixels);
}

/// Decodes all blocks that touch the picture, and keeps what lies inside it.
template <typename MakeColours>
void decodeBlocks(const uint8_t* packed, int width, int height, AlphaBlock alphaBlock, uint8_t* pixels,
                  MakeColours makeColours) {
    const size_t blockSize = alphaBlock == AlphaBlock::None ? 8 : 16;
    const size_t rowSize = static_cast<size_t>(width) * 4;
    BlockPixels block;
    for (int top = 0; top < height; top += 4) {
        const int rows = std::min(4, height - top);
        for (int left = 0; left < width; left += 4, packed += blockSize) {
            decodeBlock(packed, alphaBlock, makeColours, block);
            const size_t columnBytes = std::min(4, width - left) * 4;
            uint8_t* to = pixels + top * rowSize + left * 4;
            for (int y = 0; y < rows; ++y) std::memcpy(to + y * rowSize, &block[y * 4], columnBytes);
        }
    }
}

}  // namespace engine
