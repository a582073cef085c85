#include <algorithm>
#include <bit>

#include "base/ByteReader.h"
#include "renderer/image/codecs.h"
#include "renderer/image/pixels.h"

namespace engine {

namespace {

struct Header {
    uint8_t idSize;
    uint8_t hasColourMap;
    uint8_t type;
    uint8_t colourMapStart[2];
    uint8_t colourMapCount[2];
    uint8_t colourMapBits;
    uint8_t origin[4];
    uint8_t width[2];
    uint8_t height[2];
    uint8_t bitsPerPixel;
    uint8_t descriptor;
};

constexpr uint8_t trueColour = 2, grey = 3, packedTrueColour = 10;

int toInt(const uint8_t (&bytes)[2]) {
    return bytes[0] | bytes[1] << 8;
}

PixelFormat formatOfHeader(const Header& header) {
    if (header.type == grey) return header.bitsPerPixel == 8 ? PixelFormat::I8 : PixelFormat::NONE;
    if (header.type != trueColour && header.type != packedTrueColour) return PixelFormat::NONE;
    switch (header.bitsPerPixel) {
        case 32:
            return PixelFormat::RGBA8888;
        case 24:
            return PixelFormat::RGB888;
        case 16:
            return PixelFormat::RGB5A1;
        default:
            return PixelFormat::NONE;
    }
}

/// Writes the pixel `count` times, copying what is there already to get ahead faster.
void repeat(const uint8_t* pixel, size_t pixelSize, size_t count, uint8_t* to) {
    const size_t size = pixelSize * count;
    std::memcpy(to, pixel, pixelSize);
    for (size_t done = pixelSize; done < size; done *= 2) std::memcpy(to + done, to, std::min(done, size - done));
}

/// Writes as many pixels as the packets hold and the picture takes; the rest is black.
void unpack(ByteReader& reader, size_t pixelSize, uint8_t* to, size_t size) {
    const uint8_t* end = to + size;
    while (to != end && reader.left() > 0) {
        const auto packet = reader.read<uint8_t>();
        const bool repeated = packet & 0x80;
        const size_t count = std::min<size_t>((packet & 0x7F) + 1, (end - to) / pixelSize);
        const uint8_t* from = reader.take(repeated ? pixelSize : count * pixelSize);
        if (!from) break;
        if (repeated) {
            repeat(from, pixelSize, count, to);
        } else {
            std::memcpy(to, from, count * pixelSize);
        }
        to += count * pixelSize;
    }
    std::memset(to, 0, end - to);
}

/// The file has alpha in the top bit, textures in the lowest. Without alpha bits the top one means nothing.
void moveAlphaDown(uint8_t* pixels, size_t count, bool hasAlpha) {
    const uint16_t opaque = hasAlpha ? 0 : 1;
    for (size_t i = 0; i < count; ++i) {
        uint16_t pixel;
        std::memcpy(&pixel, pixels + i * 2, 2);
        pixel = std::rotl(pixel, 1) | opaque;
        std::memcpy(pixels + i * 2, &pixel, 2);
    }
}

void flip(uint8_t* pixels, size_t rowSize, int height) {
    for (int y = 0; y < height / 2; ++y) {
        uint8_t* row = pixels + y * rowSize;
        std::swap_ranges(row, row + rowSize, pixels + (height - 1 - y) * rowSize);
    }
}

}  // namespace

bool readTga(std::string_view file, Bitmap& bitmap) {
    ByteReader reader(file);
    const auto header = reader.read<Header>();
    reader.skip(header.idSize);
    if (header.hasColourMap) reader.skip(toInt(header.colourMapCount) * ((header.colourMapBits + 7) / 8));
    if (!reader.ok()) return false;

    bitmap.width = toInt(header.width);
    bitmap.height = toInt(header.height);
    bitmap.format = formatOfHeader(header);
    bitmap.premultipliedAlpha = false;
    const bool packed = header.type == packedTrueColour;
    const size_t pixelSize = header.bitsPerPixel / 8;
    const int64_t fileHolds = pixelSize ? reader.left() / pixelSize : 0;
    if (!bitmap.allocate(packed ? std::max(largestPlainBitmap, fileHolds * 128) : fileHolds)) return false;

    uint8_t* pixels = bitmap.pixels.getBytes();
    const size_t size = bitmap.pixels.getSize();
    if (packed) {
        unpack(reader, pixelSize, pixels, size);
    } else {
        std::memcpy(pixels, reader.take(size), size);
    }
    if (pixelSize == 2) moveAlphaDown(pixels, bitmap.pixelCount(), header.descriptor & 15);
    if (pixelSize > 2) swapRedAndBlue(pixels, bitmap.pixelCount(), static_cast<int>(pixelSize));
    constexpr uint8_t topRowFirst = 0x20;
    if (!(header.descriptor & topRowFirst)) flip(pixels, bitmap.width * pixelSize, bitmap.height);
    return true;
}

}  // namespace engine
