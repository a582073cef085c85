#include <algorithm>
#include <vector>

#include "renderer/image/textureDecoders.h"

namespace engine {

// A block is cut into two halves, side by side or one above the other. Each half has a colour, and each pixel picks one
// of four steps by which that colour is made brighter or darker.

static constexpr int steps[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

struct Halves {
    int colours[2][3];
    const int* steps[2];
    /// One above the other.
    bool flipped;
};

static Halves readHalves(const uint8_t* packed) {
    Halves halves;
    const bool differential = packed[3] & 2;
    for (int channel = 0; channel < 3; ++channel) {
        const int bits = packed[channel];
        if (differential) {
            // Five bits, and three signed ones for what the second colour differs.
            const int first = bits >> 3;
            const int second = (first + ((bits & 7) ^ 4) - 4) & 31;
            halves.colours[0][channel] = first << 3 | first >> 2;
            halves.colours[1][channel] = second << 3 | second >> 2;
        } else {
            halves.colours[0][channel] = (bits >> 4) * 17;
            halves.colours[1][channel] = (bits & 15) * 17;
        }
    }
    halves.steps[0] = steps[packed[3] >> 5];
    halves.steps[1] = steps[packed[3] >> 2 & 7];
    halves.flipped = packed[3] & 1;
    return halves;
}

/// Writes the `columns` × `rows` pixels of the block that lie inside the picture.
static void decodeBlock(const uint8_t* packed, int columns, int rows, size_t rowSize, uint8_t* pixels) {
    const Halves halves = readHalves(packed);
    const int signs = packed[4] << 8 | packed[5];
    const int sizes = packed[6] << 8 | packed[7];
    for (int y = 0; y < rows; ++y) {
        uint8_t* pixel = pixels + y * rowSize;
        for (int x = 0; x < columns; ++x, pixel += 3) {
            const int half = (halves.flipped ? y : x) / 2;
            const int bit = x * 4 + y;
            const int size = halves.steps[half][sizes >> bit & 1];
            const int step = signs >> bit & 1 ? -size : size;
            for (int channel = 0; channel < 3; ++channel) {
                pixel[channel] = static_cast<uint8_t>(std::clamp(halves.colours[half][channel] + step, 0, 255));
            }
        }
    }
}

void decodeETC1Image(const uint8_t* packed, int width, int height, uint8_t* pixels) {
    const size_t rowSize = static_cast<size_t>(width) * 3;
    for (int top = 0; top < height; top += 4) {
        for (int left = 0; left < width; left += 4, packed += 8) {
            decodeBlock(packed, std::min(4, width - left), std::min(4, height - top), rowSize,
                        pixels + top * rowSize + left * 3);
        }
    }
}

void decodeETC1ImageTo565(const uint8_t* packed, int width, int height, uint16_t* pixels) {
    std::vector<uint8_t> bytes(static_cast<size_t>(width) * height * 3);
    decodeETC1Image(packed, width, height, bytes.data());
    for (size_t i = 0; i < bytes.size(); i += 3) {
        *pixels++ = static_cast<uint16_t>(bytes[i] >> 3 << 11 | bytes[i + 1] >> 2 << 5 | bytes[i + 2] >> 3);
    }
}

}  // namespace engine
