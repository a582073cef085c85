#include "FilesTest.h"
#include "files/CCIniFile.h"
#include "files/loadConfigFile.h"
#include "files/plist.h"
#include "files/resourceFiles.h"

using namespace engine;

namespace {
class IniTest : public FilesTest {};
}  // namespace

TEST_F(IniTest, ReadsSectionsWithEitherLineEnd) {
    const std::string longName(300, 's');
    IniDocument document;
    EXPECT_FALSE(document.load(folder + "missing"));
    EXPECT_TRUE(document.load(write("a.ini",
                                    "early=1\r\n[Default]\r\n\r\nResPath=Resources\r\n spaced = out\n=x\n"
                                    "twice=1\ntwice=2\na=b=c\n;note=1\n[Default]\nlate=1\n[" +
                                        longName + "]\nk=v")));
    const struct {
        std::string section, key;
        const char* value;
    } cases[] = {{"Default", "ResPath", "Resources"},
                 {"Default", " spaced ", " out"},
                 {"Default", "twice", "1"},
                 {"Default", "a", "b"},
                 {"Default", ";note", "1"},
                 {"Default", "late", nullptr},
                 {"Default", "early", nullptr},
                 {"Other", "a", nullptr},
                 {longName, "k", "v"}};
    for (const auto& [section, key, expected] : cases) {
        const std::string* value = document.getValue(section, key);
        EXPECT_EQ(value ? *value : "none", expected ? expected : "none") << key;
    }
}

TEST_F(IniTest, AByteOrderMarkHidesNoSection) {
    IniDocument document;
    EXPECT_TRUE(document.load(write("a.ini", "\xEF\xBB\xBF[Default]\r\nFPS=30\r\n")));
    EXPECT_TRUE(document.getValue("Default", "FPS"));
}

TEST_F(IniTest, ReadsNumbers) {
    CCIniFile ini;
    ASSERT_TRUE(ini.OpenFile(write("a.ini", "[s]\npair=3,4\nfloats=1.5,2,x\n")));
    int first = 0, second = 0, integers[3];
    EXPECT_EQ(ini.GetIntPair("s", "pair", first, second), 2);
    EXPECT_EQ(first * 10 + second, 34);
    float floats[4];
    EXPECT_EQ(ini.GetFloatList("s", "floats", floats, 4, 7), 2);
    EXPECT_EQ(floats[1] + floats[3], 9);
    EXPECT_EQ(ini.GetIntList("s", "missing", 7, integers, 3), 0);
    EXPECT_EQ(integers[2], 7);
    EXPECT_EQ(ini.GetString("s", "missing", "none"), "none");
}

TEST_F(IniTest, RawSectionsKeepTheirLines) {
    IniDocument document;
    ASSERT_TRUE(document.loadRawSections(write("a.ini", "early\n[list]\r\na=b=c\r\n\r\n plain\n[empty]\n")));
    ASSERT_TRUE(document.getRawSection("list"));
    EXPECT_EQ(*document.getRawSection("list"), (std::vector<std::string>{"a=b=c", " plain"}));
    EXPECT_FALSE(document.loadRawSections(folder + "missing"));
    EXPECT_FALSE(document.getRawSection("list"));
}

TEST_F(IniTest, TheRootPathLosesOneSeparator) {
    const std::pair<std::string, std::string> cases[] = {
        {"a//", "a/"}, {"a\\", "a"}, {std::string(300, 'a'), std::string(300, 'a')}, {"", ""}};
    for (const auto& [path, kept] : cases) {
        CCf_SetRootPath(path);
        EXPECT_EQ(CCf_GetRootPath(), kept);
    }
}

TEST_F(IniTest, AConfigurationFileAddsSettings) {
    const ValueMap file{{"metadata", Value(ValueMap{{"format", Value(1)}})},
                        {"data", Value(ValueMap{{"own", Value(7)}})}};
    loadConfigFile(folder + "missing.plist");
    loadConfigFile(write("settings.plist", plistText(file)));
    EXPECT_EQ(Configuration::getInstance()->getValue("own").asInt(), 7);
}
