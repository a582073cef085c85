#include "text/LabelLayout.h"

#include <gtest/gtest.h>

#include <string>

#include "text/LetterDefinition.h"

using namespace engine;

namespace {

/// Letters of 10 by 10, in lines 20 high; 'x' is missing from the font.
class LabelLayoutTest : public testing::Test {
protected:
    LabelLayoutTest() {
        letter.width = letter.height = 10;
        letter.xAdvance = 10;
        space.xAdvance = 10;
        layout.lineHeight = 20;
    }

    /// The lines as they can be read.
    std::string lines(const std::u16string& text) {
        std::vector<const LetterDefinition*> definitions;
        for (const char16_t c : text)
            definitions.push_back(c == 'x' || c < ' ' ? nullptr : c == ' ' ? &space : &letter);
        layout.run(text, definitions, kernings);
        std::string result;
        int line = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            if (!layout.letters[i].definition) continue;
            for (; line < layout.letters[i].line; ++line) result += '/';
            result += static_cast<char>(text[i]);
        }
        return result;
    }

    LetterDefinition letter, space;
    std::vector<int> kernings;
    LabelLayout layout;
};

}  // namespace

TEST_F(LabelLayoutTest, BreaksLines) {
    struct Case {
        const char16_t* text;
        float width;
        bool breaksWords;
        const char* expected;
    };
    const Case cases[] = {
        {u"hello world again", 80, false, "hello /world /again"},
        {u"hello world again", 80, true, "hello wo/rld agai/n"},
        {u"hello world again", 0, false, "hello world again"},
        {u"aaaaaaaaaaaa", 100, false, "aaaaaaaaaa/aa"},
        {u"b aaaaaaaaaaaa", 100, false, "b /aaaaaaaaaa/aa"},
        {u"aaaaa bbb", 50, false, "aaaaa /bbb"},
        {u"a\n\nb", 100, false, "a//b"},
        {u"axb\r", 100, false, "ab"},
        {u"a", 5, false, "a"},
    };
    for (const Case& c : cases) {
        layout.maxLineWidth = c.width;
        layout.breaksWords = c.breaksWords;
        EXPECT_EQ(lines(c.text), c.expected);
    }
}

TEST_F(LabelLayoutTest, MeasuresTheText) {
    layout.lineSpacing = 5;
    lines(u"ab\nabc\n");
    EXPECT_EQ(layout.lineWidths, (std::vector<float>{20, 30, 0}));
    EXPECT_EQ(layout.width, 30);
    EXPECT_EQ(layout.height, 70);
    EXPECT_EQ(layout.letters[3].position, Vec2(0, -25));

    layout.maxLineWidth = 40;
    lines(u"ab abc ");
    EXPECT_EQ(layout.lineWidths, (std::vector<float>{30, 40})) << "the space at a break counts for its line";
    layout.maxLineWidth = 0;

    layout.letterScale = 2;
    layout.additionalKerning = 1;
    kernings = {0, -2, 0};
    lines(u"abc");
    EXPECT_EQ(layout.letters[1].position, Vec2(17, 0));
    EXPECT_EQ(layout.letters[2].position, Vec2(38, 0));
}

TEST_F(LabelLayoutTest, ABackspacePutsTwoLettersInOnePlace) {
    lines(u"a\bbcd");
    EXPECT_EQ(layout.letters[2].position.x, layout.letters[3].position.x);
    EXPECT_EQ(layout.letters[4].position.x, 20);
}
