#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <utility>

#include "files/plist.h"
#include "math/Vec2.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/damage.h"
#include "support/tempFolder.h"
#include "text/FontAtlas.h"
#include "text/FontAtlasCache.h"
#include "text/FontFNT.h"

using namespace engine;
using testing::ElementsAre;

/// Fonts in files of their own, and a picture of 64 x 32 pixels.
class BitmapFontTest : public GLTest {
protected:
    static void SetUpTestSuite() {
        GLTest::SetUpTestSuite();
        Picture{64, 32, std::vector<uint32_t>(64 * 32, 0xFFFFFF)}.writePng(tempFolder() + "letters.png");
    }
    void TearDown() override {
        FontAtlasCache::releaseFontAtlas(std::exchange(_atlas, nullptr));
        FontFNT::purgeCachedData();
    }
    FontAtlas* load(const std::string& description) {
        const std::string file = tempFolder() + "test.fnt";
        std::ofstream(file, std::ios::binary) << description;
        return _atlas = FontAtlasCache::getFontAtlasFNT(file, {});
    }

private:
    FontAtlas* _atlas = nullptr;
};

static const std::string textForm =
    "info face=\"Some\" size=-20 bold=0 padding=0,0,0,0\n"
    "common lineHeight=24 base=18 scaleW=64 scaleH=32 pages=1 packed=0\n"
    "page id=0 file=\"letters.png\"\n"
    "chars count=3\n"
    "char id=65   x=10    y=0     width=12  height=18   xoffset=-1    yoffset=3   xadvance=13  page=0 chnl=0\n"
    "char id=86   x=30    y=0\n"
    "char id=65536 x=0 y=0 width=12 height=18 xoffset=0 yoffset=0 xadvance=13 page=0 chnl=0\n"
    "kernings count=1\n"
    "kerning first=65 second=86 amount=-2\n"
    "char id=86   x=30    y=2     width=12  height=18   xoffset=1     yoffset=3   xadvance=14  page=0 chnl=0";

template <typename... T>
static std::string bytes(T... values) {
    std::string result;
    (result.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    return result;
}

static std::string block(char type, const std::string& content) {
    return type + bytes(static_cast<uint32_t>(content.size())) + content;
}

static uint16_t word(int value) {
    return static_cast<uint16_t>(value);
}

static const std::string binaryForm =
    "BMF\x03" + block(1, bytes(word(-20)) + std::string(12, '\0') + "Some") + block(2, bytes(word(24)) + "rest") +
    block(3, std::string("letters.png\0", 12)) + block(77, "unknown") +
    block(4, bytes(65u, word(10), word(0), word(12), word(18), word(-1), word(3), word(13), word(0)) +
                 bytes(86u, word(30), word(2), word(12), word(18), word(1), word(3), word(14), word(0))) +
    block(5, bytes(65u, 86u, word(-2)));

TEST_F(BitmapFontTest, bothFormsGiveTheSameFont) {
    for (const std::string& form : {textForm, binaryForm}) {
        FontAtlas* atlas = load(form);
        ASSERT_TRUE(atlas);
        auto* font = dynamic_cast<FontFNT*>(atlas->getFont());
        EXPECT_EQ(font->getConfiguredFontSize(), 20);
        EXPECT_EQ(atlas->getLineHeight(99), 24);
        EXPECT_THAT(font->getHorizontalKernings(u"AVA", 99), ElementsAre(0, -2, 0));

        // Whatever size and outline a label has.
        int8_t page = -1;
        EXPECT_TRUE(atlas->prepareLetterDefinitions(u"AV", page, 99, 2));
        const LetterDefinition* letter = atlas->getLetterDefinition(u'A', page, 99, 2);
        ASSERT_TRUE(letter);
        EXPECT_EQ(letter->U, 10);
        EXPECT_EQ(letter->offsetX, -1);
        EXPECT_EQ(letter->xAdvance, 13);
        ASSERT_TRUE(atlas->getLetterDefinition(u'V', page, 99, 2)) << "the last line counts without its end, too";
        EXPECT_EQ(atlas->getLetterDefinition(u'V', page, 99, 2)->V, 2);
        EXPECT_FALSE(atlas->getLetterDefinition(u'\0', page, 99, 2)) << "65536 is no letter of 16 bits";
        TearDown();
    }
}

TEST_F(BitmapFontTest, damagedFilesGiveNoFont) {
    std::string noPicture = textForm;
    noPicture.replace(noPicture.find("letters.png"), 11, "missing.png");
    std::string noHeight = textForm;
    noHeight.erase(noHeight.find("lineHeight="), 13);
    for (const std::string& damaged :
         {std::string(), std::string(1, '\0'), std::string("BMF\x03"), noPicture, noHeight, binaryForm.substr(0, 60)}) {
        EXPECT_EQ(load(damaged), nullptr) << damaged;
    }
}

TEST_F(BitmapFontTest, anyBytes) {
    for (const std::string& form : {textForm, binaryForm}) {
        damage(form, [this](const std::string& description) {
            const bool isFont = load(description);
            TearDown();
            return isFont;
        });
    }
}

TEST_F(BitmapFontTest, characterMapsAreCutIntoCells) {
    const std::string picture = tempFolder() + "letters.png";
    FontAtlas* atlas = FontAtlasCache::getFontAtlasCharMap(picture, 16, 16, 'a');
    ASSERT_TRUE(atlas);
    EXPECT_EQ(FontAtlasCache::getFontAtlasCharMap(picture, 16, 16, 'a'), atlas);
    EXPECT_EQ(atlas->getLineHeight(12), 16);
    const LetterDefinition* letter = atlas->getLetterDefinition(u'f', 0, 30, 1);
    ASSERT_TRUE(letter);
    EXPECT_EQ(letter->U, 16);
    EXPECT_EQ(letter->V, 16);
    EXPECT_FALSE(atlas->getLetterDefinition(u'i', 0, 30, 1));

    EXPECT_TRUE(FontAtlasCache::releaseFontAtlas(atlas));
    EXPECT_TRUE(FontAtlasCache::releaseFontAtlas(atlas));
    EXPECT_FALSE(FontAtlasCache::releaseFontAtlas(atlas)) << "nobody holds it any more";
    EXPECT_EQ(FontAtlasCache::getFontAtlasCharMap(picture, 0, 16, 'a'), nullptr);
    EXPECT_EQ(FontAtlasCache::getFontAtlasCharMap(tempFolder() + "none.plist"), nullptr);
}

TEST_F(BitmapFontTest, anyBytesDescribeACharacterMap) {
    const std::string path = tempFolder() + "letters.plist";
    const ValueMap map = {{"textureFilename", Value("letters.png")},
                          {"itemWidth", Value(16)},
                          {"itemHeight", Value(8)},
                          {"firstChar", Value(65)}};
    damage(plistText(map), [&](const std::string& bytes) {
        std::ofstream(path, std::ios::binary) << bytes;
        return FontAtlasCache::releaseFontAtlas(FontAtlasCache::getFontAtlasCharMap(path));
    });
}
