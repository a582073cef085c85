#include "base/gbk.h"

#include <gtest/gtest.h>

#include "base/chineseVariants.h"

using namespace engine;

TEST(Gbk, TextGoesThereAndBack) {
    const struct {
        const char *utf8, *gbk;
    } cases[] = {
        {"a啊", "a\xB0\xA1"},        {"丂", "\x81\x40"},    {"齄", "\xF7\xFE"},     {"　", "\xA1\xA1"},
        {"😀!", "\xFF\x9F\x98\x80!"}, {"♥", "\x7F\x99\xA5"}, {"㐀", "\x80\x90\x80"}, {"", ""},
    };
    for (const auto& [utf8, gbk] : cases) {
        EXPECT_EQ(UTF8ToGBK(utf8), gbk);
        EXPECT_EQ(GBKToUTF8(gbk), utf8);
    }
}

TEST(Gbk, BrokenTextIsMarkedOrKept) {
    EXPECT_EQ(GBKToUTF8("a\x80xyz\x81\x20!"), "a\uFFFDxyz\uFFFD!");
    EXPECT_EQ(GBKToUTF8("\x81\x20"), "\x81\x20") << "nothing in it can be converted";
    EXPECT_EQ(GBKToUTF8("\x80"), "");
    EXPECT_EQ(GBKToUTF8("ab\xFF\x9F"), "ab");
    EXPECT_EQ(GBKToUTF8("\xB0"), "\xB0");
    EXPECT_EQ(UTF8ToGBK("a\x80Йع啊\xE5"), "a\xA7\xAB\xB0\xA1");
    setGBKBypass(true);
    EXPECT_EQ(UTF8ToGBK("啊"), "啊");
    setGBKBypass(false);
}

TEST(Gbk, ScriptsGiveEitherEncoding) {
    for (const char* text : {"勇.png", "\xD3\xC2.png"}) EXPECT_EQ(eitherToUTF8(text), "勇.png");
}

TEST(Gbk, FindsChineseCharacters) {
    for (const char* text : {"啊", "丂", "name 狛", "牋", "♥啊"}) EXPECT_TRUE(hasChineseChar(UTF8ToGBK(text))) << text;
    for (const char* text : {"name", "àé", "┌〡", "♥", "😀", ""}) EXPECT_FALSE(hasChineseChar(UTF8ToGBK(text))) << text;
    EXPECT_FALSE(hasChineseChar("a\xB0"));
}

TEST(ChineseVariants, GbkOptions) {
    const auto simplify = [](std::string text, int options, int position = -1) {
        EXPECT_EQ(traditionalToSimplified(text, options, false), position);
        return text;
    };
    EXPECT_EQ(simplify("Ab\xA3\xC1\xA1\xA1", 4), "AbA ");
    EXPECT_EQ(simplify("Ab\xA3\xC1\xA1\xA1", 5), "aba ");
    EXPECT_EQ(simplify("Ab\xA3\xC1", 2), "AB\xA3\xC1");
    EXPECT_EQ(simplify(UTF8ToGBK("a啊😀亂亂"), 8, 7), UTF8ToGBK("a啊😀亂亂"));

    EXPECT_TRUE(addTradToSimplPair(0x8179, 0xC2D2, false));
    EXPECT_EQ(simplify(UTF8ToGBK("a啊😀亂亂"), 8), UTF8ToGBK("a啊😀乱乱"));
    std::string text = UTF8ToGBK("a♥乱") + "\xFF\x9F";
    simplifiedToTraditional(text, false);
    EXPECT_EQ(text, UTF8ToGBK("a♥亂") + "\xFF\x9F");

    EXPECT_FALSE(addTradToSimplPair(0x7FFF, 0xC2D2, false));
    EXPECT_FALSE(addTradToSimplPair(0x8179, 0x41, false));
}

TEST(ChineseVariants, Utf8Dictionary) {
    const auto pack = [](const char* character) {
        const auto* bytes = reinterpret_cast<const uint8_t*>(character);
        return static_cast<uint32_t>(bytes[0] | bytes[1] << 8 | bytes[2] << 16);
    };
    addTradToSimplPair(pack("國"), pack("国"), true);
    addTradToSimplPair(pack("國"), pack("啊"), true);
    std::string text = "a國é亂\xFF國";
    EXPECT_EQ(traditionalToSimplified(text, 8, true), -1);
    EXPECT_EQ(text, "a国é亂\xFF國");
    simplifiedToTraditional(text, true);
    EXPECT_EQ(text, "a國é亂\xFF國");
}

TEST(ChineseVariants, BuiltInSimplifiedForms) {
    std::string text = "Aé亂　ｂ丟😀";
    normalizeChineseUTF8(text, UpperCase | FullWidthToAscii | Simplify);
    EXPECT_EQ(text, "Aé乱 B丢😀");
}
