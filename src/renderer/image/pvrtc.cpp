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

/// Red, green and blue of 5 bits, alpha of 4.
using Colour = std::array<int, 4>;

struct Block {
    Colour first;
    Colour last;
    Neighbours neighbours = Neighbours::None;
};

int widen(int fourBits) {
    return fourBits << 1 | fourBits >> 3;
}

/// Its lowest bit is no part of the colour: blue has one bit less than in the last colour.
Colour unpackFirst(int packed) {
    if (packed & 0x8000) return {packed >> 10 & 31, packed >> 5 & 31, widen(packed >> 1 & 15), 15};
    const int blue = packed >> 1 & 7;
    return {widen(packed >> 8 & 15), widen(packed >> 4 & 15), blue << 2 | blue >> 1, (packed >> 12 & 7) << 1};
}

Colour unpackLast(int packed) {
    if (packed & 0x8000) return {packed >> 10 & 31, packed >> 5 & 31, packed & 31, 15};
    return {widen(packed >> 8 & 15), widen(packed >> 4 & 15), widen(packed & 15), (packed >> 12 & 7) << 1};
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
                block.first = unpackFirst(colours & 0xFFFF);
                block.last = unpackLast(colours >> 16);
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
            const uint8_t* above = &_weights[static_cast<size_t>((y + _height - 1) % _height) * _width];
            const uint8_t* below = &_weights[static_cast<size_t>((y + 1) % _height) * _width];
            uint8_t* row = &_weights[static_cast<size_t>(y) * _width];
            for (int x = ~y & 1; x < _width; x += 2) {
                const int across = row[(x + _width - 1) % _width] + row[(x + 1) % _width];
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
        const int right = (cellX + 1) % _blocksWide, below = (cellY + 1) % _blocksHigh;
        const Block* corners[] = {&_blocks[cellY * _blocksWide + cellX], &_blocks[cellY * _blocksWide + right],
                                  &_blocks[below * _blocksWide + cellX], &_blocks[below * _blocksWide + right]};
        for (int j = 0; j < blockHeight; ++j) {
            const int y = (cellY * blockHeight + blockHeight / 2 + j) % _height;
            if (y >= height) continue;
            for (int i = 0; i < _blockWidth; ++i) {
                const int x = (cellX * _blockWidth + _blockWidth / 2 + i) % _width;
                if (x >= width) continue;
                const int shares[] = {(_blockWidth - i) * (blockHeight - j), i * (blockHeight - j),
                                      (_blockWidth - i) * j, i * j};
                mixPixel(corners, shares, _weights[static_cast<size_t>(y) * _width + x],
                         pixels + (static_cast<size_t>(y) * width + x) * 4);
            }
        }
    }

    void mixPixel(const Block* const* corners, const int* shares, int weight, uint8_t* pixel) const {
        // The shares of a pixel add up to 16 or 32.
        const int shift = _blockWidth == 4 ? 4 : 5;
        const int lastShare = weight & 15;
        for (int channel = 0; channel < 4; ++channel) {
            int first = 0, last = 0;
            for (int corner = 0; corner < 4; ++corner) {
                first += corners[corner]->first[channel] * shares[corner];
                last += corners[corner]->last[channel] * shares[corner];
            }
            const int bits = channel == 3 ? 4 : 5;
            const auto toByte = [=](int sum) { return (sum >> (shift + 2 * bits - 8)) + (sum >> (shift + bits - 8)); };
            pixel[channel] = static_cast<uint8_t>((toByte(first) * (8 - lastShare) + toByte(last) * lastShare) / 8);
        }
        if (weight == punchedThrough) pixel[3] = 0;
    }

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
