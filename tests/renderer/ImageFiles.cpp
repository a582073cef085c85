#include "renderer/ImageFiles.h"

#include <zlib.h>

#include <array>

#include "renderer/image/codecs.h"

using namespace engine;

namespace {

using Colour = std::array<uint8_t, 3>;
constexpr Colour squares[2][2] = {{{255, 0, 0}, {0, 255, 0}}, {{0, 0, 255}, {255, 255, 255}}};

template <typename... Numbers>
std::string pack(Numbers... numbers) {
    std::string bytes;
    (bytes.append(reinterpret_cast<const char*>(&numbers), sizeof(numbers)), ...);
    return bytes;
}

Bitmap makeBitmap(PixelFormat format) {
    Bitmap bitmap;
    bitmap.width = bitmap.height = 8;
    bitmap.format = format;
    bitmap.allocate(64);
    uint8_t* pixel = bitmap.pixels.getBytes();
    for (int i = 0; i < 64; ++i) {
        for (uint8_t channel : squares[i / 32][i % 8 / 4]) *pixel++ = channel;
        if (format == PixelFormat::RGBA8888) *pixel++ = 255;
    }
    return bitmap;
}

std::string pixelsOf(const Bitmap& bitmap) {
    return std::string(bitmap.pixels.text());
}

std::string makeTiff() {
    constexpr uint16_t entryCount = 9, number = 3, offset = 4;
    constexpr uint32_t bitsAt = 8, pixelsAt = 14, entriesAt = pixelsAt + 192;
    std::string file = pack('I', 'I', uint16_t(42), entriesAt, uint16_t(8), uint16_t(8), uint16_t(8));
    file += pixelsOf(makeBitmap(PixelFormat::RGB888)) + pack(entryCount);
    const auto add = [&file](uint16_t tag, uint16_t type, uint32_t count, uint32_t value) {
        file += pack(tag, type, count, value);
    };
    add(256, number, 1, 8);       // width
    add(257, number, 1, 8);       // height
    add(258, number, 3, bitsAt);  // bits per channel
    add(259, number, 1, 1);       // not compressed
    add(262, number, 1, 2);       // RGB
    add(273, offset, 1, pixelsAt);
    add(277, number, 1, 3);    // channels
    add(278, number, 1, 8);    // rows in the strip
    add(279, offset, 1, 192);  // its bytes
    return file + pack(uint32_t(0));
}

std::string makeTga(bool packed) {
    // With a note and a table of two colours, which nobody needs.
    std::string header(18, '\0');
    header[0] = 4;
    header[1] = 1;
    header[5] = 2;
    header[7] = 24;
    header[2] = packed ? 10 : 2;
    header[12] = header[14] = 8;
    header[16] = 24;
    std::string pixels;
    // From the bottom row up, in the order blue, green, red.
    for (int y = 7; y >= 0; --y) {
        for (int square = 0; square < 2; ++square) {
            const Colour& colour = squares[y / 4][square];
            const std::string pixel = pack(colour[2], colour[1], colour[0]);
            pixels += packed ? '\x83' + pixel : pixel + pixel + pixel + pixel;
        }
    }
    return header + "note" + "colour" + pixels;
}

uint16_t to565(const Colour& colour) {
    return static_cast<uint16_t>(colour[0] >> 3 << 11 | colour[1] >> 2 << 5 | colour[2] >> 3);
}

/// One block a square, and in every level below one block whose pixels nobody looks at.
template <typename MakeBlock>
std::string makeBlocks(MakeBlock makeBlock) {
    std::string blocks;
    for (const auto& row : squares) {
        for (const Colour& colour : row) blocks += makeBlock(colour);
    }
    return blocks;
}

std::string makeDds() {
    std::string header = "DDS " + std::string(124, '\0');
    header[12] = header[16] = 8;
    header[28] = 4;
    header.replace(84, 4, "DXT5");
    const std::string opaque = pack(uint64_t(255));
    const std::string blocks =
        makeBlocks([&](const Colour& colour) { return opaque + pack(to565(colour), uint16_t(0), uint32_t(0)); });
    return header + blocks + std::string(3 * 16, '\0');
}

std::string makeKtx() {
    const std::string blocks = makeBlocks([](const Colour& colour) {
        const int packed = colour[0] >> 3 << 10 | colour[1] >> 3 << 5 | colour[2] >> 3;
        return pack(static_cast<uint16_t>(packed), uint16_t(0), uint32_t(0));
    });
    const std::string mark("\xABKTX 11\xBB\r\n\x1A\n", 12);
    constexpr uint32_t atcRgb = 0x8C92;
    return mark + pack(0x04030201u, 0u, 1u, 0u, atcRgb, 0u, 8u, 8u, 0u, 0u, 1u, 1u, 4u) + "note" + pack(32u) + blocks;
}

std::string makeEtcBlocks() {
    return makeBlocks(
        [](const Colour& colour) { return pack(colour[0], colour[1], colour[2], uint8_t(0), uint32_t(0)); });
}

std::string makePkm() {
    return "PKM 10" + std::string("\0\0\0\10\0\10\0\10\0\10", 10) + makeEtcBlocks();
}

std::string makePvr2() {
    const std::string pixels = pixelsOf(makeBitmap(PixelFormat::RGBA8888));
    constexpr uint32_t rgba8888 = 0x12;
    return pack(52u, 8u, 8u, 0u, rgba8888, uint32_t(pixels.size()), 32u, 0u, 0u, 0u, 0u) + "PVR!" + pack(1u) + pixels;
}

std::string makePvr3(uint64_t pixelFormat, uint32_t levelCount, const std::string& pixels) {
    return "PVR\3" + pack(0u, pixelFormat, 0u, 0u, 8u, 8u, 1u, 1u, 1u, levelCount, 3u) + "tag" + pixels;
}

std::string makePvrtcBlocks() {
    // Both colours of a block are the same, so that the weights don't matter. Blocks go down before they go right.
    std::string blocks;
    for (int x = 0; x < 2; ++x) {
        for (int y = 0; y < 2; ++y) {
            const Colour& colour = squares[y][x];
            const uint32_t packed = 0x8000 | colour[0] >> 3 << 10 | colour[1] >> 3 << 5 | colour[2] >> 3;
            blocks += pack(0u, packed << 16 | (packed & ~1u));
        }
    }
    return blocks;
}

std::string wrapInCcz(const std::string& file) {
    std::string packed(compressBound(file.size()), '\0');
    uLongf size = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(file.data()), file.size());
    const std::string bigEndianSize{'\0', '\0', static_cast<char>(file.size() >> 8), static_cast<char>(file.size())};
    return "CCZ!" + std::string(8, '\0') + bigEndianSize + packed.substr(0, size);
}

}  // namespace

std::vector<ImageFile> makeImageFiles() {
    const Bitmap rgb = makeBitmap(PixelFormat::RGB888), rgba = makeBitmap(PixelFormat::RGBA8888);
    constexpr uint64_t pvrtc4 = 3, etc1 = 6;
    return {
        {"PNG", writePng(rgba, false), 12},
        {"PNG in CCZ", wrapInCcz(writePng(rgba, false))},
        {"JPEG", writeJpeg(rgb, 100), 2},
        {"WebP", writeWebp(rgb, 100)},
        {"TIFF", makeTiff(), 4},
        {"TGA", makeTga(false)},
        // What is missing is black.
        {"packed TGA", makeTga(true), 64},
        {"DDS", makeDds()},
        {"KTX", makeKtx()},
        {"PKM", makePkm()},
        {"PVR 2", makePvr2()},
        {"PVR 3 of PVRTC", makePvr3(pvrtc4, 1, makePvrtcBlocks())},
        {"PVR 3 of ETC", makePvr3(etc1, 4, makeEtcBlocks() + std::string(3 * 8, '\0'))},
    };
}
