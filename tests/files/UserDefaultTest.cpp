#include "files/UserDefault.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "platform/Host.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

class UserDefaultTest : public testing::Test {
protected:
    /// Not the settings of whoever runs the tests.
    static void SetUpTestSuite() {
        for (const char* name : {"XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) setenv(name, tempFolder().c_str(), true);
    }
    void SetUp() override {
        std::remove((host::configFolder() + "UserDefault.plist").c_str());
        std::remove(UserDefault::getXMLFilePath().c_str());
        UserDefault::destroyInstance();
    }
    void TearDown() override { SetUp(); }

    static UserDefault& settings() { return *UserDefault::getInstance(); }
    /// As after a new start of the game.
    static UserDefault& settingsAgain() {
        UserDefault::destroyInstance();
        return settings();
    }
    static void writeOld(const std::string& text) { std::ofstream(UserDefault::getXMLFilePath()) << text; }
    static std::string old() { return readFile(UserDefault::getXMLFilePath()); }
};

}  // namespace

TEST_F(UserDefaultTest, KeepsValuesOfEachType) {
    const std::string text = "<key>&\"\n \x01 你好]]>";
    Data data;
    data.copy("\0\xFF\x01", 3);
    settings().setBoolForKey("bool", true);
    settings().setIntegerForKey("integer", -42);
    settings().setFloatForKey("float", 0.1F);
    settings().setDoubleForKey("double", -1e-300);
    settings().setStringForKey("<text>", text);
    settings().setDataForKey("data", data);

    UserDefault& again = settingsAgain();
    EXPECT_TRUE(again.getBoolForKey("bool"));
    EXPECT_EQ(again.getIntegerForKey("integer"), -42);
    EXPECT_EQ(again.getFloatForKey("float"), 0.1F);
    EXPECT_EQ(again.getDoubleForKey("double"), -1e-300);
    EXPECT_EQ(again.getStringForKey("<text>"), text);
    EXPECT_EQ(again.getDataForKey("data").text(), data.text());
    EXPECT_EQ(again.getStringForKey("absent", "default"), "default");

    again.deleteValueForKey("integer");
    EXPECT_EQ(settingsAgain().getIntegerForKey("integer", 7), 7);
}

TEST_F(UserDefaultTest, KeepsAnyTextAsKeyAndAsValue) {
    const std::string texts[] = {
        "plain", "", " ", "\n\t", "a\r\nb\r", "\r", "\xC4\xE3\xFF", "&#13;", "<string> </string>"};
    for (const std::string& text : texts) settings().setStringForKey(text, text);
    for (const std::string& text : texts) EXPECT_EQ(settingsAgain().getStringForKey(text, "lost"), text);
}

TEST_F(UserDefaultTest, TakesOverAnOlderClientsValues) {
    writeOld("<root><level>42</level><sound>yes</sound><bytes>AQID</bytes><none/><set>old</set></root>");
    EXPECT_EQ(settings().getIntegerForKey("level"), 42);
    EXPECT_EQ(old().find("level"), std::string::npos);
    EXPECT_EQ(settingsAgain().getIntegerForKey("level"), 42);
    EXPECT_FALSE(settings().getBoolForKey("sound", true)) << "only \"true\" is true";
    EXPECT_EQ(settings().getDataForKey("bytes").text(), "\1\2\3");
    EXPECT_EQ(settings().getIntegerForKey("none", 5), 5);

    settings().deleteValueForKey("set");
    EXPECT_EQ(settings().getStringForKey("set"), "old");
    settings().setStringForKey("set", "new");
    EXPECT_EQ(settings().getStringForKey("set"), "new");
    EXPECT_FALSE(UserDefault::isXMLFileExist()) << "nothing is left in it";
}

TEST_F(UserDefaultTest, IgnoresDamagedFiles) {
    for (const char* text : {"", "no xml", "<root><level>42</level>"}) {
        writeOld(text);
        EXPECT_EQ(settings().getIntegerForKey("level", 1), 1) << text;
    }
    std::ofstream(host::configFolder() + "UserDefault.plist") << "<plist><dict><key>a";
    EXPECT_EQ(settingsAgain().getIntegerForKey("a", 1), 1);
}

TEST_F(UserDefaultTest, AnyBytesInTheOlderClientsFile) {
    damage("<root><level>42</level><bytes>AQID</bytes><name>a &amp; b</name></root>", [](const std::string& bytes) {
        writeOld(bytes);
        return (settings().getIntegerForKey("level") == 42) & (settings().getDataForKey("bytes").text() == "\1\2\3");
    });
}
