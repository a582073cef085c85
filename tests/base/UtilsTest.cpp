#include "base/utils.h"

#include <gtest/gtest.h>

#include "base/StringUtils.h"

using namespace engine;

TEST(Utils, NextPowerOfTwo) {
    const std::pair<int, int> cases[] = {
        {1, 1}, {2, 2}, {3, 4}, {1025, 2048}, {0, 0}, {-5, 0}, {1 << 30, 1 << 30}, {(1 << 30) + 1, INT32_MIN}};
    for (const auto& [value, expected] : cases) EXPECT_EQ(ccNextPOT(value), expected) << value;
}

TEST(Utils, ReadsNumbersWithSevenDecimals) {
    const std::pair<const char*, double> cases[] = {
        {nullptr, 0},
        {"", 0},
        {"42", 42},
        {"none", 0},
        {"-0.5px", -0.5},
        {"3.141592653589", 3.1415926},
        {"1.5e-10", 1.5e-10},
        // The exponent stands behind the cut.
        {"1.23456789e-05", 1.2345678e-05},
        {"2.71828182846e5", 2.7182818e5},
    };
    for (const auto& [text, expected] : cases) EXPECT_DOUBLE_EQ(utils::atof(text), expected) << (text ? text : "null");
}

TEST(Utils, SplitsAddresses) {
    struct Case {
        const char *url, *scheme, *host, *path;
    };
    const Case cases[] = {
        {"web://h:8080/x/y?z=1", "web://", "h:8080", "/x/y?z=1"},
        {"web://h", "web://", "h", ""},
        {"web://", "web://", "", ""},
        {"ftp:/x", "", "", "as before"},
        {"", "", "", "as before"},
    };
    for (const auto& [url, scheme, host, path] : cases) {
        std::string foundScheme = "x", foundPath = "as before";
        EXPECT_EQ(SplitUrl(url, foundScheme, foundPath), host) << url;
        EXPECT_EQ(foundScheme, scheme) << url;
        EXPECT_EQ(foundPath, path) << url;
    }
    EXPECT_EQ(ReplaceChar("a\\b\\c", '\\', '/'), "a/b/c");
    for (const char* path : {"a/b\\c.amr", "a\\b/c.amr", "c.amr"}) EXPECT_EQ(GetFileNamePart(path), "c.amr");
    EXPECT_EQ(BytesToHex({"\0\xAB\x7F", 3}), "00AB7F");
}

TEST(StringUtils, FormatsTextOfAnyLength) {
    EXPECT_EQ(StringUtils::format("%s-%02d", "tile", 7), "tile-07");
    EXPECT_EQ(StringUtils::format("%s", ""), "");
    EXPECT_EQ(StringUtils::format("%s", std::string(1000, 'a').c_str()), std::string(1000, 'a'));
    EXPECT_EQ(StringUtils::format("%s", std::string(200000, 'a').c_str()), std::string(102399, 'a'));
}
