// PVRTC keeps two small pictures, one pixel of each to a block, and for every pixel a weight between them. To decode,
// both small pictures are enlarged smoothly to full size and mixed by the weights. Blocks at one edge blend with those
// at the opposite edge, and lie in Morton order.

#include <algorithm>
#include <array>
#include <cstring>
#include <vector>

#include "renderer/image/textureDecoders.h"

namespace engine {

namespace {

/// Eighths of the last colour.
constexpr std::array<uint8_t, 4> evenWeights{0, 3, 5, 8};
/// Half of each colour, and transparent whatever their alpha.
constexpr uint8_t punchedThrough = 4 | 16;

/// Where the weights that a block leaves out come from.
enum class Neighbours : uint8_t { None, All, LeftAndRight, AboveAndBelow };

/// Red, green, blue and alpha of the first colour, then those of the last, worked on all at once. Each has 5 bits, but
/// the lowest of alpha is unused.
using Channels = int16_t __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(8)));
using Colour = std::array<int, 4>;

struct Block {
    Channels colours;
    Neighbours neighbours = Neighbours::None;
};

int widen(int fourBits) {
    return fourBits << 1 | fourBits >> 3;
}

/// Its lowest bit is no part of the colour: blue has one bit less than in the last colour.
Colour unpackFirst(int packed) {
    if (packed & 0x8000) return {packed >> 10 & 31, packed >> 5 & 31, widen(packed >> 1 & 15), 30};
    const int blue = packed >> 1 & 7;
    return {widen(packed >> 8 & 15), widen(packed >> 4 & 15), blue << 2 | blue >> 1, (packed >> 12 & 7) << 2};
}

Colour unpackLast(int packed) {
    if (packed & 0x8000) return {packed >> 10 & 31, packed >> 5 & 31, packed & 31, 30};
    return {widen(packed >> 8 & 15), widen(packed >> 4 & 15), widen(packed & 15), (packed >> 12 & 7) << 2};
}

Channels unpackColours(uint32_t packed) {
    const Colour first = unpackFirst(packed & 0xFFFF), last = unpackLast(packed >> 16);
    Channels channels;
    for (int i = 0; i < 4; ++i) {
        channels[i] = static_cast<int16_t>(first[i]);
        channels[i + 4] = static_cast<int16_t>(last[i]);
    }
    return channels;
}

class Decoder {
public:
    Decoder(int width, int height, bool twoBits)
        : _blockWidth(twoBits ? 8 : 4),
          _blocksWide(std::max(2, width / _blockWidth)),
          _blocksHigh(std::max(2, height / blockHeight)),
          _width(_blocksWide * _blockWidth),
          _height(_blocksHigh * blockHeight),
          _blocks(static_cast<size_t>(_blocksWide) * _blocksHigh),
          _weights(static_cast<size_t>(_width) * _height) {}

    void unpack(const uint8_t* packed) {
        for (int y = 0; y < _blocksHigh; ++y) {
            for (int x = 0; x < _blocksWide; ++x) {
                uint32_t weights, colours;
                std::memcpy(&weights, packed + mortonIndex(x, y) * 8, 4);
                std::memcpy(&colours, packed + mortonIndex(x, y) * 8 + 4, 4);
                Block& block = _blocks[y * _blocksWide + x];
                block.colours = unpackColours(colours);
                uint8_t* corner = &_weights[static_cast<size_t>(y) * blockHeight * _width + x * _blockWidth];
                const bool special = colours & 1;
                if (_blockWidth == 4) {
                    unpackWeights(weights, special, corner);
                } else if (!special) {
                    unpackSingleBits(weights, corner);
                } else {
                    block.neighbours = unpackEverySecond(weights, corner);
                }
            }
        }
        if (_blockWidth == 8) fillGaps();
    }

    /// Writes the part of the picture between the middles of four blocks, for all of them.
    void mix(int width, int height, uint8_t* pixels) const {
        for (int y = 0; y < _blocksHigh; ++y) {
            for (int x = 0; x < _blocksWide; ++x) mixCell(x, y, width, height, pixels);
        }
    }

private:
    static constexpr int blockHeight = 4;

    size_t mortonIndex(int x, int y) const {
        size_t index = 0;
        int bit = 0;
        for (; 1 << bit < std::min(_blocksWide, _blocksHigh); ++bit) {
            index |= static_cast<size_t>((y >> bit & 1) | (x >> bit & 1) << 1) << 2 * bit;
        }
        // The longer side's remaining bits follow in plain order.
        return index | static_cast<size_t>((x | y) >> bit) << 2 * bit;
    }

    void unpackWeights(uint32_t packed, bool punchThrough, uint8_t* corner) const {
        static constexpr std::array<uint8_t, 4> punchWeights{0, 4, punchedThrough, 8};
        const auto& weights = punchThrough ? punchWeights : evenWeights;
        for (int y = 0; y < 4; ++y) {
            for (int x = 0; x < 4; ++x, packed >>= 2) corner[y * _width + x] = weights[packed & 3];
        }
    }

    void unpackSingleBits(uint32_t packed, uint8_t* corner) const {
        for (int y = 0; y < 4; ++y) {
            for (int x = 0; x < 8; ++x, packed >>= 1) corner[y * _width + x] = packed & 1 ? 8 : 0;
        }
    }

    /// Like the black fields of a chessboard. Two of the weights have one bit only: their other bits say which
    /// neighbours the fields between are filled from.
    Neighbours unpackEverySecond(uint32_t packed, uint8_t* corner) const {
        const auto repeatUpperBit = [&packed](int bit) {
            packed = (packed & ~(1u << bit)) | (packed >> 1 & 1u << bit);
        };
        Neighbours neighbours = Neighbours::All;
        if (packed & 1) {
            constexpr int middle = 20;
            neighbours = packed >> middle & 1 ? Neighbours::AboveAndBelow : Neighbours::LeftAndRight;
            repeatUpperBit(middle);
        }
        repeatUpperBit(0);
        for (int y = 0; y < 4; ++y) {
            for (int x = y & 1; x < 8; x += 2, packed >>= 2) corner[y * _width + x] = evenWeights[packed & 3];
        }
        return neighbours;
    }

    void fillGaps() {
        for (int y = 0; y < _height; ++y) {
            const uint8_t* above = &_weights[static_cast<size_t>((y - 1) & (_height - 1)) * _width];
            const uint8_t* below = &_weights[static_cast<size_t>((y + 1) & (_height - 1)) * _width];
            uint8_t* row = &_weights[static_cast<size_t>(y) * _width];
            for (int x = ~y & 1; x < _width; x += 2) {
                const int across = row[(x - 1) & (_width - 1)] + row[(x + 1) & (_width - 1)];
                const int along = above[x] + below[x];
                switch (_blocks[y / blockHeight * _blocksWide + x / _blockWidth].neighbours) {
                    case Neighbours::None:
                        break;
                    case Neighbours::All:
                        row[x] = (across + along + 2) / 4;
                        break;
                    case Neighbours::LeftAndRight:
                        row[x] = (across + 1) / 2;
                        break;
                    case Neighbours::AboveAndBelow:
                        row[x] = (along + 1) / 2;
                        break;
                }
            }
        }
    }

    void mixCell(int cellX, int cellY, int width, int height, uint8_t* pixels) const {
        const int nextX = (cellX + 1) & (_blocksWide - 1), nextY = (cellY + 1) & (_blocksHigh - 1);
        const Channels topLeft = _blocks[cellY * _blocksWide + cellX].colours;
        const Channels topRight = _blocks[cellY * _blocksWide + nextX].colours;
        const Channels bottomLeft = _blocks[nextY * _blocksWide + cellX].colours;
        const Channels bottomRight = _blocks[nextY * _blocksWide + nextX].colours;
        for (int j = 0; j < blockHeight; ++j) {
            const int y = (cellY * blockHeight + blockHeight / 2 + j) & (_height - 1);
            if (y >= height) continue;
            const Channels left =
                topLeft * static_cast<int16_t>(blockHeight - j) + bottomLeft * static_cast<int16_t>(j);
            const Channels right =
                topRight * static_cast<int16_t>(blockHeight - j) + bottomRight * static_cast<int16_t>(j);
            Channels sum = left * static_cast<int16_t>(_blockWidth);
            for (int i = 0; i < _blockWidth; ++i, sum += right - left) {
                const int x = (cellX * _blockWidth + _blockWidth / 2 + i) & (_width - 1);
                if (x >= width) continue;
                mixPixel(sum, _weights[static_cast<size_t>(y) * _width + x],
                         pixels + (static_cast<size_t>(y) * width + x) * 4);
            }
        }
    }

    /// `sum` is 16 or 32 times the colours.
    void mixPixel(const Channels& sum, int weight, uint8_t* pixel) const {
        // The upper bits of a channel are repeated below it to fill a byte: three of five, and all four of alpha.
        constexpr Channels repeated{1, 1, 1, 2, 1, 1, 1, 2};
        const int shift = _blockWidth == 4 ? 1 : 2;
        const Channels bytes = (sum >> shift) + (sum * repeated >> (shift + 5));
        const auto last = static_cast<int16_t>(weight & 15), first = static_cast<int16_t>(8 - last);
        const Channels shares = bytes * Channels{first, first, first, first, last, last, last, last};
        const Channels mixed = (shares + __builtin_shuffle(shares, Channels{4, 5, 6, 7, 0, 1, 2, 3})) >> 3;
        const auto narrow = __builtin_convertvector(mixed, Bytes);
        std::memcpy(pixel, &narrow, 4);
        if (weight == punchedThrough) pixel[3] = 0;
    }

    // All are powers of two, so that a mask wraps a position around.
    const int _blockWidth;
    const int _blocksWide;
    const int _blocksHigh;
    const int _width;
    const int _height;
    std::vector<Block> _blocks;
    std::vector<uint8_t> _weights;
};

}  // namespace

void decodePVRTC(const uint8_t* packed, int width, int height, bool twoBits, uint8_t* pixels) {
    Decoder decoder(width, height, twoBits);
    decoder.unpack(packed);
    decoder.mix(width, height, pixels);
}

}  // namespace engine
