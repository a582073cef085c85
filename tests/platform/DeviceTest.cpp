#include "platform/Device.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <future>

#include "platform/FontDefinition.h"
#include "platform/badgeImage.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

struct Picture {
    Data data;
    int width = 0;
    int height = 0;

    const unsigned char* pixel(int x, int y) const { return data.getBytes() + 4 * (y * width + x); }
    int alphaSum(int left, int top, int right, int bottom) const {
        int sum = 0;
        for (int y = top; y < bottom; ++y) {
            for (int x = left; x < right; ++x) sum += pixel(x, y)[3];
        }
        return sum;
    }
    bool isEmpty(int left, int top, int right, int bottom) const { return alphaSum(left, top, right, bottom) == 0; }
};

Picture draw(const char* text, const FontDefinition& definition, TextAlign alignment = TextAlign::TOP_LEFT) {
    Picture picture;
    bool premultiplied = false;
    picture.data =
        Device::getTextureDataForText(text, definition, alignment, picture.width, picture.height, premultiplied);
    EXPECT_EQ(premultiplied, !picture.data.isNull());
    return picture;
}

FontDefinition font(int size, float width = 0, float height = 0) {
    FontDefinition definition;
    definition.fontName = "DejaVuSans.ttf";
    definition.fontSize = size;
    definition.dimensions = {width, height};
    return definition;
}

}  // namespace

TEST(Device, FreeTextIsAsLargeAsItMeasures) {
    const Size size = Device::getTextSize("Hello, 世界", "DejaVuSans.ttf", 20);
    const Picture picture = draw("Hello, 世界", font(20));
    EXPECT_TRUE(size.equals(Size(picture.width, picture.height)));
    EXPECT_GT(size.width, 80);
    EXPECT_GE(size.height, 20);
    EXPECT_EQ(picture.data.getSize(), 4 * picture.width * picture.height);
    EXPECT_EQ(Device::getTextSize("a\nb", "", 20).height, 2 * Device::getTextSize("a", "", 20).height);
}

TEST(Device, NothingToDraw) {
    for (const char* text : {static_cast<const char*>(nullptr), "", "\xFF"}) {
        const Picture picture = draw(text, font(20));
        EXPECT_TRUE(picture.data.isNull());
        EXPECT_EQ(picture.width, 0);
        EXPECT_TRUE(Device::getTextSize(text, "", 20).equals(Size()));
    }
}

TEST(Device, TextStandsWhereItIsAligned) {
    const int width = 100, height = 90;
    const Size size = Device::getTextSize("HH", "DejaVuSans.ttf", 20);
    const int textWidth = static_cast<int>(size.width), textHeight = static_cast<int>(size.height);
    for (int vertical = 1; vertical <= 3; ++vertical) {
        for (int horizontal = 1; horizontal <= 3; ++horizontal) {
            const auto at = [](int where, int room) { return where == 1 ? 0 : where == 2 ? room : room / 2; };
            const int left = at(horizontal, width - textWidth), top = at(vertical, height - textHeight);
            const Picture picture =
                draw("HH", font(20, width, height), static_cast<TextAlign>(vertical << 4 | horizontal));
            ASSERT_EQ(picture.width, width);
            ASSERT_EQ(picture.height, height);
            EXPECT_FALSE(picture.isEmpty(left, top, left + textWidth, top + textHeight));
            EXPECT_EQ(picture.alphaSum(0, 0, width, height),
                      picture.alphaSum(left, top, std::min(left + textWidth + 1, width), top + textHeight));
        }
    }
}

TEST(Device, ColoursArePremultipliedRgba) {
    FontDefinition definition = font(60);
    definition.fillColor = {255, 128, 0};
    definition.fillAlpha = 128;
    const Picture picture = draw("█", definition);
    const unsigned char* middle = picture.pixel(picture.width / 2, picture.height / 2);
    EXPECT_EQ(Color4B(middle[0], middle[1], middle[2], middle[3]), Color4B(128, 64, 0, 128));
}

TEST(Device, TheStrokeLiesUnderTheLetters) {
    FontDefinition definition = font(60);
    definition.strokeEnabled = true;
    definition.strokeColor = {0, 0, 255};
    definition.strokeSize = 6;
    const Picture picture = draw("l", definition);
    const int row = picture.height / 2;
    int blue = 0, white = 0;
    for (int x = 0; x < picture.width; ++x) {
        const unsigned char* pixel = picture.pixel(x, row);
        blue += pixel[2] > 200 && pixel[0] < 50;
        white += pixel[0] > 200;
    }
    EXPECT_GE(blue, 4);
    EXPECT_GE(white, 3);
}

TEST(Device, LongTextWrapsIsCutOrShrinks) {
    const char* text = "many words on several lines";
    const int line = draw("many", font(20)).height;
    EXPECT_GE(draw(text, font(20, 100)).height, 3 * line);

    // Lines that don't fit are left out, not cut through.
    const Picture whole = draw(text, font(20, 100, line * 1.5f));
    EXPECT_FALSE(whole.isEmpty(0, 0, 100, line));
    EXPECT_TRUE(whole.isEmpty(0, line, 100, whole.height));

    FontDefinition definition = font(20, 100, line * 1.5f);
    definition.overflow = 1;
    const Picture cut = draw(text, definition);
    EXPECT_FALSE(cut.isEmpty(0, line, 100, cut.height));

    definition = font(40, 100, 30);
    definition.overflow = 2;
    definition.wrap = false;
    const Picture small = draw(text, definition);
    EXPECT_FALSE(small.isEmpty(0, 0, 100, 15));
    EXPECT_TRUE(small.isEmpty(0, 20, 100, 30));
    // Even at 1 point it doesn't fit: it stays that small.
    definition.dimensions = {3, 60};
    const Picture tiny = draw(text, definition);
    EXPECT_TRUE(tiny.isEmpty(0, 4, 3, 60));
}

TEST(Device, AFontWithoutUsedSpaceIsRaised) {
    FontDefinition definition = font(20);
    definition.fontName = "FZLanTingYuan-DB-GBK";
    const int ordinary = static_cast<int>(Device::getTextSize("x", "FZLanTingYuan-DB-GBK", 20).height);
    EXPECT_EQ(draw("x", definition).height, ordinary - 3);
}

TEST(Device, TheGamesOwnFontFilesCount) {
    const std::string path = tempFolder() + "Game-Font.ttf";
    std::filesystem::copy_file("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf", path,
                               std::filesystem::copy_options::overwrite_existing);
    const auto width = [](const char* text, const std::string& font) {
        return Device::getTextSize(text, font, 20).width;
    };
    EXPECT_LT(width("iiii", ""), width("MMMM", ""));
    EXPECT_EQ(width("iiii", path), width("MMMM", path));
    // From then on its name is enough.
    EXPECT_EQ(width("iiii", "Game-Font"), width("MMMM", "Game-Font"));
}

TEST(Device, AnyThreadDrawsTheSame) {
    const Picture here = draw("thread 线程", font(24));
    std::vector<std::future<Picture>> others;
    for (int i = 0; i < 4; ++i) {
        others.push_back(std::async(std::launch::async, [] { return draw("thread 线程", font(24)); }));
    }
    for (auto& other : others) EXPECT_EQ(other.get().data.text(), here.data.text());
}

TEST(BadgeImage, IsAGreyDisc) {
    const Data image = badgeImage(9);
    ASSERT_EQ(image.getSize(), 9 * 9 * 4);
    const auto pixel = [&](int x, int y) { return image.text().substr((y * 9 + x) * 4, 4); };
    EXPECT_EQ(pixel(4, 4), "\x40\x40\x40\x80");
    EXPECT_EQ(pixel(8, 4), pixel(4, 4));
    EXPECT_EQ(pixel(8, 8), std::string(4, '\0'));
}
