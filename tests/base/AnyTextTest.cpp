#include <gtest/gtest.h>

#include "base/StringUTF8.h"
#include "base/base64.h"
#include "base/chineseVariants.h"
#include "base/gbk.h"
#include "base/unicode.h"
#include "support/damage.h"

using namespace engine;

TEST(AnyText, GbkFromServers) {
    damage("a\xB0\xA1\x81\x40\xA3\xC1\xFF\x9F\x98\x80\x7F\x99\xA5\x80\x90\x80", [](std::string text) {
        const std::string utf8 = GBKToUTF8(text);
        const char* cursor = utf8.c_str();
        EXPECT_TRUE(utf8 == text || isLegalUtf8String(cursor, cursor + utf8.size()));
        simplifiedToTraditional(text, false);
        traditionalToSimplified(text, LowerCase | FullWidthToAscii | Simplify, false);
        return hasChineseChar(text) && utf8 == "a啊丂Ａ😀♥㐀";
    });
}

TEST(AnyText, Utf8FromPlayers) {
    damage("aé國Ａ😀♥㐀", [](std::string text) {
        const size_t characters = StringUtils::StringUTF8(text).length();
        const std::string gbk = UTF8ToGBK(text);
        simplifiedToTraditional(text, true);
        traditionalToSimplified(text, 0, true);
        normalizeChineseUTF8(text, UpperCase | FullWidthToAscii | Simplify);
        return characters == 7 && gbk.ends_with("\x80\x90\x80");
    });
}

TEST(AnyText, Base64) {
    damage("QUJD\r\nREVGRw==", [](const std::string& text) { return base64Decoded(text).text() == "ABCDEFG"; });
}
