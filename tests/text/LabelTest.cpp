#include "text/Label.h"

#include <gtest/gtest.h>

#include "base/AsyncTaskPool.h"
#include "platform/FontDefinition.h"
#include "renderer/textures/Texture2D.h"
#include "renderer/textures/imageLoading.h"
#include "sprites/Sprite.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/files.h"
#include "support/tempFolder.h"
#include "text/FontAtlasCache.h"
#include "text/LabelBMFont.h"

using namespace engine;

static constexpr char font[] = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";

class LabelTest : public GLTest {};

TEST_F(LabelTest, AChangedLabelIsAsANewOne) {
    Label* changed = Label::createWithTTF("hello world again", font, 40, {120, 0});
    const Size first = changed->getContentSize();
    EXPECT_EQ(changed->getStringNumLines(), 3);

    changed->setDimensions(0, 0);
    changed->setString("hello\nworld");
    Label* fresh = Label::createWithTTF("hello\nworld", font, 40);
    EXPECT_TRUE(changed->getContentSize().equals(fresh->getContentSize()));
    changed->setDimensions(120, 0);
    changed->setString("hello world again");
    EXPECT_TRUE(changed->getContentSize().equals(first));

    TrueTypeConfig small = changed->getTrueTypeConfig();
    small.fontSize = 10;
    EXPECT_TRUE(changed->setTrueTypeConfig(small));
    EXPECT_EQ(changed->getStringNumLines(), 1);
}

TEST_F(LabelTest, ShrinksUntilTheTextFits) {
    Label* label = Label::createWithTTF("hello world again", font, 40, {100, 50});
    EXPECT_GT(label->getStringNumLines(), 2);
    label->setOverflow(Label::Overflow::Shrink);
    EXPECT_LE(label->getStringNumLines(), 3);
    EXPECT_TRUE(label->getContentSize().equals({100, 50}));
    label->setString("a");
    label->setDimensions(0, 0);
    EXPECT_TRUE(label->getContentSize().equals(Label::createWithTTF("a", font, 40)->getContentSize()))
        << "a short text has its own size again";
}

TEST_F(LabelTest, HandsOutLetters) {
    Label* label = Label::createWithTTF("a bc", font, 20);
    Sprite* letter = label->getLetter(2);
    ASSERT_TRUE(letter);
    EXPECT_EQ(label->getLetter(2), letter);
    for (const int index : {-1, 1, 4, 1000}) EXPECT_FALSE(label->getLetter(index)) << index;
    const float x = letter->getPosition().x;
    label->setString("aaaa bc");
    label->getContentSize();
    EXPECT_GT(letter->getPosition().x, x);
    EXPECT_EQ(label->getChildren().size(), 1);

    label->setString("a");
    label->getContentSize();
    EXPECT_TRUE(label->getChildren().empty()) << "the text has no such letter any more";
    label->setString("abc");
    EXPECT_TRUE(label->getLetter(0));
    label->removeAllChildrenWithCleanup(true);
    EXPECT_TRUE(label->getLetter(0)->getParent());
}

TEST_F(LabelTest, SurvivesAPurgeOfItsFont) {
    Label* label = Label::createWithTTF("abc", font, 20);
    const Size size = label->getContentSize();
    label->getLetter(0);
    FontAtlasCache::purgeCachedData();
    EXPECT_TRUE(label->getContentSize().equals(size));
    EXPECT_TRUE(label->getTexture());
}

TEST_F(LabelTest, AFontThatCannotBeReadLeavesAnEmptyLabel) {
    EXPECT_FALSE(Label::createWithTTF("a", "none.ttf", 20));
    EXPECT_TRUE(Label::createWithTTF("a", "/usr/share/fonts/truetype/dejavu/DejaVuSerif.ttf", 0)) << "just too small";
    Label* label = Label::createWithTTF("a", font, 20);
    EXPECT_FALSE(label->setBMFontFile("none.fnt"));
    EXPECT_TRUE(label->getContentSize().equals(Size::ZERO));
    label->setString("a");
    label->setSystemFontName("DejaVu Sans");
    EXPECT_GT(label->getContentSize().width, 0);
}

TEST_F(LabelTest, IsMadeFromEveryKindOfFont) {
    const std::string picture = tempFolder() + "cells.png", blocks = tempFolder() + "blocks.fnt";
    writeFile(picture, Picture{16, 10, std::vector<uint32_t>(160, 0xFFFFFF)}.png());
    writeFile(blocks,
              "info face=\"Blocks\" size=10\ncommon lineHeight=10 base=10 scaleW=16 scaleH=10 pages=1\n"
              "page id=0 file=\"cells.png\"\n"
              "char id=97 x=0 y=0 width=8 height=10 xoffset=0 yoffset=0 xadvance=8 page=0 chnl=0\n");
    Label* fromFile = Label::createWithCharMap(picture, 8, 10, 'a');
    Label* doubled = Label::createWithBMFont(blocks, "a");
    ASSERT_TRUE(fromFile && doubled);
    doubled->setBMFontSize(20);
    FontDefinition definition;
    definition.fontSize = 14;
    definition.dimensions = {50, 30};
    Label* defined = Label::create();
    defined->setFontDefinition(definition);
    const std::tuple<Label*, float, float> cases[] = {
        {fromFile, 10, 16},
        {Label::createWithCharMap(fromFile->getTexture(), 4, 5, 'a'), 5, 8},
        {Label::createWithBMFont(blocks, "a"), 10, 16},
        {doubled, 20, 32},
        {Label::createWithSystemFont("a", "DejaVu Sans", 18, {40, 30}), 18, 40},
        {defined, 14, 50},
        {Label::create("a", "DejaVu Sans", 18, {40, 30}), 18, 40},
        {Label::createWithTTF({.fontFilePath = font, .fontSize = 20, .customGlyphs = ""}, "a", 0, 0, 15), 20, 12},
        {LabelBMFont::create("a", blocks, 10), 10, 8},
    };
    for (const auto& [label, fontSize, width] : cases) {
        label->setString("aa");
        EXPECT_EQ(label->getRenderingFontSize(), fontSize);
        EXPECT_EQ(label->getContentSize().width, width);
    }
    EXPECT_FALSE(Label::createWithBMFont("missing.fnt", "a"));
    EXPECT_FALSE(Label::createWithCharMap("missing.plist"));
}

TEST_F(LabelTest, ItsUnderlineIsAChildAndEndsWithTheOtherEffects) {
    Label* label = Label::createWithTTF("abc", font, 20);
    const Size plain = label->getContentSize();
    label->enableUnderline(true);
    label->removeAllChildrenWithCleanup(true);
    label->enableUnderline(true);
    label->destroyChild(label->getChildren().at(0));
    label->enableUnderline(true);
    label->enableStrikethrough(true);
    label->enableBold(true);
    label->enableOutline(Color4B::RED, 2);
    label->disableEffect(Label::Effect::Strikethrough);
    EXPECT_EQ(label->getChildren().size(), 1);
    EXPECT_GT(label->getContentSize().width, plain.width);
    label->disableEffect();
    EXPECT_TRUE(label->getChildren().empty());
    EXPECT_TRUE(label->getContentSize().equals(plain));
}

TEST_F(LabelTest, NothingOfTheFontBeforeStays) {
    Label* label = Label::create("abc", font, 20);
    const Size size = label->getContentSize();
    label->getLetter(0);
    label->setAsyncCallback(true, nullptr);
    label->setSystemFontName("DejaVu Sans");
    label->getContentSize();
    EXPECT_TRUE(label->getChildren().empty()) << "the machine's text has no letters to hand out";

    label->initWithTTF("abcabc", font, 20, {}, 0, 0);
    EXPECT_EQ(label->getContentSize().width, 2 * size.width) << "it doesn't wait for the worker";
    AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
    performAllWaitingWork();
    EXPECT_EQ(label->getContentSize().width, 2 * size.width) << "nor does it take what the worker has drawn";
}

TEST_F(LabelTest, ALineHeightHoldsUntilTheFontChanges) {
    Label* label = Label::createWithTTF("a\nb", font, 20);
    const float own = label->getLineHeight();
    label->setLineHeight(50);
    label->enableOutline(Color4B::RED, 1);
    EXPECT_EQ(label->getContentSize().height, 100);
    label->setSystemFontName("DejaVu Sans");
    EXPECT_EQ(label->getLineHeight(), 0);
    label->initWithTTF("a\nb", font, 20, {}, 0, 0);
    EXPECT_EQ(label->getContentSize().height, 2 * own);
}
