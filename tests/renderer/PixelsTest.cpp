#include "renderer/image/pixels.h"

#include <gtest/gtest.h>

#include <vector>

using namespace engine;
using enum PixelFormat;

static std::vector<uint8_t> convert(std::vector<uint8_t> pixels, PixelFormat from, PixelFormat to) {
    Data converted;
    if (convertDataToFormat(pixels.data(), pixels.size(), from, to, converted) != to) return {};
    return {converted.getBytes(), converted.getBytes() + converted.getSize()};
}

TEST(Pixels, ConvertToEveryFormat) {
    struct Case {
        PixelFormat from;
        std::vector<uint8_t> pixel;
        PixelFormat to;
        std::vector<uint8_t> expected;
    };
    const Case cases[] = {
        {RGB888, {255, 128, 0}, RGB565, {0x00, 0xFC}},
        {RGB888, {255, 128, 0}, RGBA4444, {0x0F, 0xF8}},
        {RGB888, {255, 128, 0}, RGB5A1, {0x01, 0xFC}},
        {RGB888, {1, 2, 3}, RGBA8888, {1, 2, 3, 255}},
        {RGB888, {255, 0, 0}, AI88, {76, 255}},
        {RGBA8888, {1, 2, 3, 4}, RGB888, {1, 2, 3}},
        {RGBA8888, {1, 2, 3, 4}, A8, {4}},
        {RGBA8888, {0, 255, 0, 7}, AI88, {150, 7}},
        {RGBA8888, {255, 255, 255, 127}, RGB5A1, {0xFE, 0xFF}},
        {AI88, {200, 100}, RGBA4444, {0xC6, 0xCC}},
        {AI88, {200, 100}, RGBA8888, {200, 200, 200, 100}},
        {AI88, {200, 100}, I8, {200}},
        {I8, {200}, AI88, {200, 255}},
        {I8, {200}, RGB565, {0x59, 0xCE}},
    };
    for (const Case& test : cases) {
        // Enough pixels for the vector code and its remainder, and one that isn't whole.
        constexpr int count = 37;
        std::vector<uint8_t> pixels, expected;
        for (int i = 0; i < count; ++i) {
            pixels.insert(pixels.end(), test.pixel.begin(), test.pixel.end());
            expected.insert(expected.end(), test.expected.begin(), test.expected.end());
        }
        if (test.pixel.size() > 1) pixels.push_back(9);
        EXPECT_EQ(convert(pixels, test.from, test.to), expected)
            << "from " << static_cast<int>(test.from) << " to " << static_cast<int>(test.to);
    }
}

TEST(Pixels, StayWhereThereIsNoConversion) {
    const std::pair<PixelFormat, PixelFormat> cases[] = {{RGBA8888, RGBA8888}, {RGBA8888, AUTO}, {I8, A8},
                                                         {BGRA8888, RGB565},   {RGB888, A8},     {S3TC_DXT1, RGBA8888}};
    for (const auto& [from, to] : cases) {
        const uint8_t pixels[8] = {};
        Data converted;
        EXPECT_EQ(convertDataToFormat(pixels, sizeof(pixels), from, to, converted), from);
        EXPECT_TRUE(converted.isNull());
    }
}

TEST(Pixels, GreyIsRoundedFromTheThreeColours) {
    for (int red = 0; red < 256; red += 3) {
        for (int green = 0; green < 256; green += 5) {
            std::vector<uint8_t> pixels, expected;
            for (int blue = 0; blue < 256; ++blue) {
                pixels.insert(pixels.end(), {uint8_t(red), uint8_t(green), uint8_t(blue)});
                expected.push_back(static_cast<uint8_t>((red * 299 + green * 587 + blue * 114 + 500) / 1000));
            }
            ASSERT_EQ(convert(pixels, RGB888, I8), expected);
        }
    }
}
