#include "text/Label.h"

#include <gtest/gtest.h>

#include "sprites/Sprite.h"
#include "support/GLTest.h"
#include "text/FontAtlasCache.h"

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
