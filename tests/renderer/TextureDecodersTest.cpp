#include "renderer/image/pixels.h"
#include "renderer/image/textureDecoders.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <random>
#include <vector>

using namespace engine;
using enum PixelFormat;

TEST(TextureDecoders, MakeColoursAndAlphasOfBlocks) {
    struct Case {
        const char* name;
        PixelFormat format;
        std::vector<uint8_t> block;
        std::vector<int> firstPixel;
    };
    const Case cases[] = {
        {"white is not quite full", S3TC_DXT1, {0xFF, 0xFF, 0, 0, 0, 0, 0, 0}, {248, 255, 248, 255}},
        {"a third of the way", S3TC_DXT1, {0xFF, 0xFF, 0, 0, 2, 0, 0, 0}, {162, 167, 162, 255}},
        {"equal colours make a transparent one", S3TC_DXT1, {1, 0, 1, 0, 3, 0, 0, 0}, {0, 0, 0, 0}},
        {"and their average", S3TC_DXT1, {1, 0, 1, 0, 2, 0, 0, 0}, {0, 0, 8, 255}},
        {"four bits of alpha", S3TC_DXT3, {10, 0, 0, 0, 0, 0, 0, 0, 0, 0xF8, 0, 0, 0, 0, 0, 0}, {248, 0, 0, 170}},
        {"seven steps of alpha", S3TC_DXT5, {255, 0, 7, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}, {0, 0, 0, 36}},
        {"equal alphas make zero", S3TC_DXT5, {100, 100, 6, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}, {0, 0, 0, 0}},
        {"red first", ATC_RGB, {0, 0x7C, 0, 0, 0, 0, 0, 0}, {248, 0, 0, 255}},
        {"black is opaque", ATC_RGB, {0, 0x80, 0, 0, 0, 0, 0, 0}, {0, 0, 0, 255}},
        {"never darker than black", ATC_RGB, {0, 0x80, 0xFF, 0xFF, 1, 0, 0, 0}, {0, 0, 0, 255}},
    };
    for (const Case& test : cases) {
        // Only one pixel of the block lies inside the picture.
        uint8_t pixel[4];
        const auto decode = test.format == ATC_RGB ? decodeATC : decodeS3TC;
        decode(test.block.data(), 1, 1, test.format, pixel);
        EXPECT_EQ(std::vector<int>(pixel, pixel + 4), test.firstPixel) << test.name;
    }
}

TEST(TextureDecoders, ReadEveryKindOfPvrtcBlock) {
    // Sums of the pixels that the format's reference decoder makes of the same blocks.
    const std::pair<bool, uLong> cases[] = {{false, 0xC356BD86}, {true, 0x4C248EB7}};
    for (const auto& [twoBits, expected] : cases) {
        std::minstd_rand random;
        std::vector<uint8_t> blocks(64 * 32 / (twoBits ? 4 : 2)), pixels(64 * 32 * 4);
        for (uint8_t& byte : blocks) byte = static_cast<uint8_t>(random() >> 8);
        decodePVRTC(blocks.data(), 64, 32, twoBits, pixels.data());
        EXPECT_EQ(crc32(0, pixels.data(), pixels.size()), expected);
    }
}

TEST(SmallerPixels, ComeFromETCAndFromColours) {
    // Red 255, green 136 and blue 0, each 2 brighter.
    const uint8_t block[8] = {0xFF, 0x88, 0x00};
    uint16_t packed[3] = {};
    engine::decodeETC1ImageTo565(block, 2, 1, packed);
    EXPECT_EQ(packed[1], 31 << 11 | 34 << 5);
    EXPECT_EQ(packed[2], 0) << "beyond the picture";

    const uint8_t colours[] = {255, 0, 0, 9, 0, 255, 0, 9, 0, 0, 255, 9};
    std::vector<uint8_t> grey(3);
    engine::convertToGrey(colours, 3, 4, grey.data());
    EXPECT_EQ(grey, (std::vector<uint8_t>{76, 150, 28}));
}
