#include "base/unicode.h"

#include <gtest/gtest.h>

#include "base/StringUTF8.h"
#include "base/UTF8String.h"

using namespace engine;
using StringUtils::StringUTF8;

TEST(Unicode, KnowsWellFormedUtf8) {
    const struct {
        const char* text;
        size_t characters;
    } cases[] = {
        {"", 0},
        {"aé啊😀", 4},
        {"\xC0\x80", 0},
        {"\xE0\x9F\xBF", 0},
        {"\xED\xA0\x80", 0},
        {"\xF0\x8F\xBF\xBF", 0},
        {"\xF4\x90\x80\x80", 0},
        {"\xF8\x88\x80\x80\x80", 0},
        {"ab\xE5\x95", 0},
        {"a\xFFz", 0},
    };
    for (const auto& [text, characters] : cases) EXPECT_EQ(utf8StringLength(text), characters) << text;
}

TEST(Unicode, ConvertsBetweenUtf8AndUtf16) {
    const std::string text = "aé啊😀";
    std::u16string wide = u"before";
    ASSERT_TRUE(StringUtils::UTF8ToUTF16(text, wide));
    EXPECT_EQ(wide, u"aé啊😀");
    EXPECT_FALSE(StringUtils::UTF8ToUTF16("\xFF", wide));
    EXPECT_EQ(wide, u"aé啊😀");

    const struct {
        std::u16string text;
        bool done;
        std::string expected;
    } cases[] = {
        {wide, true, text},          {u"\uFEFFa", true, "a"},     {{0xFFFE, 0x6100}, true, "a"},
        {{u'a', 0xD83D}, false, ""}, {{0xDE00, u'a'}, false, ""}, {u"", true, ""},
    };
    for (const auto& [utf16, done, expected] : cases) {
        std::string narrow = "before";
        EXPECT_EQ(StringUtils::UTF16ToUTF8(utf16, narrow), done);
        EXPECT_EQ(narrow, expected);
    }
}

TEST(Unicode, ConversionStopsAtTheOffendingSequence) {
    const std::string text = "a😀\xC0z";
    char16_t units[8];
    const auto convert = [&](size_t length, size_t room, size_t read, size_t written) {
        const char* source = text.data();
        char16_t* target = units;
        const auto result = utf8ToUtf16(source, text.data() + length, target, units + room, ConversionMode::Strict);
        EXPECT_EQ(source - text.data(), read);
        EXPECT_EQ(target - units, written);
        return result;
    };
    EXPECT_EQ(convert(5, 8, 5, 3), ConversionResult::Done);
    EXPECT_EQ(convert(3, 8, 1, 1), ConversionResult::SourceExhausted);
    EXPECT_EQ(convert(5, 2, 1, 1), ConversionResult::TargetExhausted);
    EXPECT_EQ(convert(7, 8, 5, 3), ConversionResult::SourceIllegal);
}

TEST(Unicode, CodePointsOfAnySizeGoThereAndBack) {
    const struct {
        int32_t codePoint;
        std::string bytes;
    } cases[] = {
        {'a', "a"},
        {0xE9, "é"},
        {0x554A, "啊"},
        {0x10FFFF, "\xF4\x8F\xBF\xBF"},
        {0x3FFFFFF, "\xFB\xBF\xBF\xBF\xBF"},
        {0x7FFFFFFF, "\xFD\xBF\xBF\xBF\xBF\xBF"},
    };
    for (const auto& [codePoint, bytes] : cases) {
        char encoded[6];
        const int length = encodeUTF8(codePoint, encoded);
        EXPECT_EQ(std::string(encoded, length), bytes);
        int32_t decoded = 0;
        EXPECT_EQ(decodeUTF8(encoded, length, reinterpret_cast<char*>(&decoded)), length);
        EXPECT_EQ(decoded, codePoint);
    }
    char buffer[6];
    EXPECT_EQ(encodeUTF8(-1, buffer), 0);
    EXPECT_EQ(decodeUTF8("\xE5\x95z", 3, buffer), 0);
}

TEST(StringUTF8, IsEditedByCharacter) {
    StringUTF8 text("a啊c");
    EXPECT_TRUE(text.insert(3, "é"));
    EXPECT_FALSE(text.insert(5, "x"));
    EXPECT_TRUE(text.deleteChar(1));
    EXPECT_FALSE(text.deleteChar(3));
    EXPECT_EQ(text.getAsCharSequence(), "acé");
    text.replace("\xC0\x80");
    EXPECT_EQ(text.length(), 0u);
}

TEST(UTF8String, CountsWhatAPlayerSees) {
    const char* text = "👨‍👩‍👧a\uFE0F👋🏽";
    EXPECT_EQ(UTF8String(text).getLength(), 3u);
    EXPECT_EQ(UTF8String(text).getCharAt(1), "a\uFE0F");
    EXPECT_EQ(UTF8String(text, UTF8String::EveryCodePoint).getLength(), 9u);
    EXPECT_EQ(UTF8String("").getCharAt(3), "");
    EXPECT_EQ(UTF8String("abc").getCharAt(9), "c");
}

TEST(UTF8String, CutsAndClamps) {
    const UTF8String text("一二三四五");
    const struct {
        int start, end;
        const char* expected;
    } cases[] = {{-2, 0, ""}, {-2, 5, "四五"}, {1, 100, "二三四五"}, {1, -1, "二三四"}, {-100, 1, "一"}, {4, 2, ""}};
    for (const auto& [start, end, expected] : cases) EXPECT_EQ(text.getSubString(start, end), expected);
}

TEST(UTF8String, EditsKeepWhatHasNoCharacters) {
    UTF8String text("\u200D一二\xFF三");
    text.insertString("x", 1);
    text.appendString("y");
    text.deleteChars(2, 1);
    EXPECT_EQ(text.getString(), "\u200D一xy\xFF三");
    text.deleteChars(1, 100);
    text.insertString("末", 100);
    EXPECT_EQ(text.getString(), "\u200D一末\xFF三");
}
