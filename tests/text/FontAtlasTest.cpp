#include "text/FontAtlas.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "renderer/GraphicsCard.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "scene/events/EventCustom.h"
#include "scene/events/EventDispatcher.h"
#include "support/GLTest.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"
#include "text/FontAtlasCache.h"
#include "text/FontFreeType.h"
#include "text/distanceMap.h"

using namespace engine;

static constexpr char latinFont[] = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
static constexpr char chineseFont[] = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

static TrueTypeConfig fontFile(const char* file) {
    TrueTypeConfig config;
    config.fontFilePath = file;
    return config;
}

static std::u16string chineseCharacters(int first, int count) {
    std::u16string text;
    for (int i = 0; i < count; ++i) text += static_cast<char16_t>(u'一' + first + i);
    return text;
}

/// Its atlases come from the cache and are given back in the end.
class FontAtlasTest : public GLTest {
protected:
    FontAtlas* open(const TrueTypeConfig& config) {
        FontAtlas* atlas = FontAtlasCache::getFontAtlasTTF(config);
        if (atlas) _atlases.push_back(atlas);
        return atlas;
    }
    void TearDown() override {
        for (FontAtlas* atlas : _atlases) EXPECT_TRUE(FontAtlasCache::releaseFontAtlas(atlas));
    }

    std::vector<FontAtlas*> _atlases;
};

/// Each letter's box holds a picture with a free border around it, and no two boxes meet.
static void expectCleanPage(const FontAtlas& atlas, int page, const std::vector<LetterBox>& boxes) {
    const Data data = atlas.getTexture(page)->readPixelData();
    const int pageHeight = atlas.getTexture(page)->getPixelsHigh();
    std::vector<bool> taken(FontAtlas::CacheTextureWidth * pageHeight);
    for (const LetterBox& box : boxes) {
        const int left = static_cast<int>(box.U), top = static_cast<int>(box.V);
        const int right = left + static_cast<int>(box.width), bottom = top + static_cast<int>(box.height);
        ASSERT_LE(right, FontAtlas::CacheTextureWidth);
        ASSERT_LE(bottom, pageHeight);
        int drawn = 0, onBorder = 0;
        for (int y = top; y < bottom; ++y) {
            for (int x = left; x < right; ++x) {
                const int index = y * FontAtlas::CacheTextureWidth + x;
                ASSERT_FALSE(taken[index]);
                taken[index] = true;
                const bool isBorder = x == left || y == top || x == right - 1 || y == bottom - 1;
                (isBorder ? onBorder : drawn) += data.getBytes()[index];
            }
        }
        EXPECT_GT(drawn, 0);
        EXPECT_EQ(onBorder, 0);
    }
}

TEST_F(FontAtlasTest, eachSizeHasItsOwnLettersAndLines) {
    FontAtlas* atlas = open(fontFile(latinFont));
    EXPECT_EQ(open(fontFile(latinFont)), atlas);
    EXPECT_NEAR(atlas->getLineHeight(48), 4 * atlas->getLineHeight(12), 4);

    int8_t page = -1;
    ASSERT_TRUE(atlas->prepareLetterDefinitions(u"H x", page, 12, 0));
    ASSERT_TRUE(atlas->prepareLetterDefinitions(u"H x", page, 300, 0));
    const LetterDefinition* small = atlas->getLetterDefinition(u'H', page, 12, 0);
    const LetterDefinition* large = atlas->getLetterDefinition(u'H', page, 300, 0);
    ASSERT_TRUE(small && large);
    EXPECT_NEAR(large->height, 300 * 0.73, 3);
    EXPECT_GT(large->xAdvance, 20 * small->xAdvance);
    // Both stand on the same line, which is the ascender below the top.
    const LetterDefinition* low = atlas->getLetterDefinition(u'x', page, 300, 0);
    EXPECT_NEAR(low->offsetY + low->height, large->offsetY + large->height, 1);
}

TEST_F(FontAtlasTest, spacesMoveThePen) {
    int8_t page = -1;
    FontAtlas* latin = open(fontFile(latinFont));
    ASSERT_TRUE(latin->prepareLetterDefinitions(u"a b\n世", page, 20, 0));
    const LetterDefinition* space = latin->getLetterDefinition(u' ', page, 20, 0);
    ASSERT_TRUE(space);
    EXPECT_EQ(space->width, 0);
    EXPECT_NEAR(space->xAdvance, 20 * 0.32, 1);
    EXPECT_FALSE(latin->getLetterDefinition(u'\n', page, 20, 0));
    EXPECT_FALSE(latin->getLetterDefinition(u'世', page, 20, 0)) << "the font hasn't got it";

    FontAtlas* chinese = open(fontFile(chineseFont));
    ASSERT_TRUE(chinese->prepareLetterDefinitions(u"世\u3000界", page, 20, 0));
    EXPECT_EQ(chinese->getLetterDefinition(u'\u3000', page, 20, 0)->xAdvance, 20);
}

TEST_F(FontAtlasTest, lettersOfATextShareAPage) {
    FontAtlas* atlas = open(fontFile(chineseFont));
    const float outline = 1.5f;
    for (int i = 0; i < 40; ++i) {
        // Half of the letters are those of the text before.
        const std::u16string text = chineseCharacters(500 + i * 10, 20);
        const int size = 40 + i % 3 * 15;
        int8_t page = -1, again = -1;
        ASSERT_TRUE(atlas->prepareLetterDefinitions(text, page, size, outline));
        ASSERT_TRUE(atlas->prepareLetterDefinitions(text, again, size, outline));
        EXPECT_EQ(again, page);
        for (const char16_t letter : text) {
            const LetterDefinition* definition = atlas->getLetterDefinition(letter, page, size, outline);
            ASSERT_TRUE(definition);
            EXPECT_GT(definition->outline.width, definition->width);
        }
    }
    ASSERT_GT(atlas->getPageCount(), 1);
    for (int page = 0; page < atlas->getPageCount(); ++page) {
        std::vector<LetterBox> boxes;
        for (const int size : {40, 55, 70}) {
            for (const char16_t letter : chineseCharacters(500, 410)) {
                const LetterDefinition* definition = atlas->getLetterDefinition(letter, page, size, outline);
                if (definition) boxes.insert(boxes.end(), {*definition, definition->outline});
            }
        }
        expectCleanPage(*atlas, page, boxes);
    }
}

TEST_F(FontAtlasTest, aLongTextGetsAHigherPage) {
    FontAtlas* atlas = open(fontFile(chineseFont));
    const std::u16string text = chineseCharacters(0, 2000);
    int8_t page = -1;
    ASSERT_TRUE(atlas->prepareLetterDefinitions(text, page, 40, 0));
    std::vector<LetterBox> boxes;
    for (const char16_t letter : text) boxes.push_back(*atlas->getLetterDefinition(letter, page, 40, 0));
    expectCleanPage(*atlas, page, boxes);
}

TEST_F(FontAtlasTest, aRefusedPageChangesNothing) {
    FontAtlas* atlas = open(fontFile(latinFont));
    int8_t page = -1;
    ASSERT_TRUE(atlas->prepareLetterDefinitions(u"abc", page, 500, 0));
    *GraphicsCard::getInstance() = {};  // It knows of no texture that could be had.
    page = 5;
    EXPECT_FALSE(atlas->prepareLetterDefinitions(u"abcdeghkmnopq", page, 500, 0));
    EXPECT_EQ(page, 5);
    EXPECT_EQ(atlas->getPageCount(), 1);
    EXPECT_TRUE(atlas->prepareLetterDefinitions(u"cab, x", page, 500, 0)) << "there is room for a little more";
    EXPECT_EQ(page, 0);
    SetUpTestSuite();
}

TEST_F(FontAtlasTest, purgedAtlasesDrawTheirLettersAnew) {
    FontAtlas* atlas = open(fontFile(latinFont));
    int8_t page = -1;
    EXPECT_TRUE(atlas->prepareLetterDefinitions(u"abc", page, 12, 0));
    const int generation = atlas->getGeneration();
    FontAtlasCache::purgeCachedData();
    EXPECT_NE(atlas->getGeneration(), generation);
    EXPECT_EQ(atlas->getLetterDefinition(u'a', page, 12, 0), nullptr);
    EXPECT_TRUE(atlas->prepareLetterDefinitions(u"abc", page, 12, 0));
    EXPECT_NE(atlas->getLetterDefinition(u'a', page, 12, 0), nullptr);
}

TEST_F(FontAtlasTest, fontsOutliveARestart) {
    FontAtlas* atlas = open(fontFile(latinFont));
    FontFreeType::releaseLibrary();
    atlas->purge();
    int8_t page = -1;
    EXPECT_TRUE(atlas->prepareLetterDefinitions(u"abc", page, 20, 1));
    EXPECT_TRUE(atlas->getLetterDefinition(u'a', page, 20, 1));
}

TEST_F(FontAtlasTest, distanceFieldsHaveTheirOwnAtlas) {
    auto config = fontFile(latinFont);
    FontAtlas* plain = open(config);
    config.distanceFieldEnabled = true;
    FontAtlas* distances = open(config);
    EXPECT_NE(distances, plain);
    config.outlineSize = 2;
    EXPECT_EQ(open(config), plain) << "an outline rules distance fields out";
    config.fontFilePath = "/usr/share/dict/no such font";
    EXPECT_EQ(open(config), nullptr);

    int8_t page = -1;
    ASSERT_TRUE(plain->prepareLetterDefinitions(u"o", page, 40, 0));
    ASSERT_TRUE(distances->prepareLetterDefinitions(u"o", page, 40, 0));
    const LetterDefinition* small = plain->getLetterDefinition(u'o', page, 40, 0);
    const LetterDefinition* large = distances->getLetterDefinition(u'o', page, 40, 0);
    EXPECT_NEAR(large->width, small->width + 2 * distanceMapSpread, 1);
    EXPECT_NEAR(large->offsetX, small->offsetX - distanceMapSpread, 1);
    EXPECT_NEAR(large->offsetY, small->offsetY - distanceMapSpread, 1);
}

TEST(DistanceMapTest, tellsTheDistanceFromTheEdge) {
    // A square whose right column is half covered.
    std::vector<uint8_t> square(8 * 8, 255);
    for (int y = 0; y < 8; ++y) square[y * 8 + 7] = 128;
    const std::vector<uint8_t> map = buildDistanceMap(square, 8, 8);
    ASSERT_EQ(map.size(), 14u * 14u);
    const auto at = [&](int x, int y) { return map[(y + distanceMapSpread) * 14 + x + distanceMapSpread]; };
    EXPECT_NEAR(at(7, 4), 128, 1) << "the edge runs through its middle";
    EXPECT_NEAR(at(9, 4), 128 - 2 * 16, 1);
    EXPECT_NEAR(at(5, 4), 128 + 2 * 16, 1);
    EXPECT_NEAR(at(-3, 4), 128 - 2.5 * 16, 8);
    EXPECT_NEAR(at(-2, -2), 128 - 2.12 * 16, 1) << "from the corner";
    for (int i = -3; i < 8; ++i) EXPECT_EQ(at(3, i), at(3, 7 - i)) << "as far above as below";
}

TEST_F(FontAtlasTest, anyBytesAsAFont) {
    const std::string path = tempFolder() + "damaged.ttf";
    damage(readFile("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf"), [&](const std::string& bytes) {
        writeFile(path, bytes);
        FontAtlas* atlas = FontAtlasCache::getFontAtlasTTF(fontFile(path.c_str()));
        int8_t page = -1;
        const bool hasLetters = atlas && atlas->prepareLetterDefinitions(u"Hé&", page, 20, 0);
        FontAtlasCache::releaseFontAtlas(atlas);
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
        return hasLetters;
    });
}
