#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "files/flsArchive.h"
#include "platform/Host.h"
#include "support/GameRun.h"
#include "support/files.h"
#include "support/tempFolder.h"

using testing::HasSubstr;

using Files = std::vector<std::pair<std::string, std::string>>;

/// Scripts, packed by the ordinary zip tool and converted.
static std::string packed(const Files& scripts) {
    const std::string folder = tempFolder() + "/scripts/";
    std::filesystem::remove_all(folder);
    std::filesystem::remove(tempFolder() + "/scripts.zip");
    for (const auto& [name, text] : scripts) {
        std::filesystem::create_directories(std::filesystem::path(folder + name).parent_path());
        std::ofstream(folder + name) << text;
    }
    const std::string before = std::filesystem::current_path();
    std::filesystem::current_path(folder);
    engine::host::runProgram({"zip", "-qr", "../scripts.zip", "."});
    std::filesystem::current_path(before);
    EXPECT_TRUE(engine::ZipToFlsFile(tempFolder() + "/scripts.zip"));
    return readFile(tempFolder() + "/scripts.fls");
}

static const Files scripts = {
    {"init.py", ""},
    {"pack/__init__.py", "name = 'package'\r\n"},
    {"pack/part.py", "def say(): print 'part of the', __import__('pack').name\n"},
    {"token.py", "source = __file__  # The standard library has one, too.\n"},
    {"lib/extra.py", ""},
    {"main.py",
     "import C_object, pack.part, sys, token\n"
     "sys.path.append(sys.path[-1] + '/lib/')\n"
     "import extra\n"
     "def Start():\n"
     "    pack.part.say()\n"
     "    print token.source.endswith('data.fls/token.py')\n"
     "    C_object.CDisplayLinkDirector.GetInstance().StartAnimation()\n"
     "def Loop(time): return 1\n"},
};

TEST(ScriptArchive, RunsLikeItsFiles) {
    GameRun game("print 'the wrong main'");
    game.setting("ScriptPath", "Contents/Resources/Packed").resource("Packed/data.fls", packed(scripts));
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("part of the package\nTrue\n"));
}

TEST(ScriptArchive, DamageIsReportedAndTheProgramLives) {
    std::string archive = packed(scripts);
    archive.pop_back();
    GameRun game("print 'the wrong main'");
    game.setting("ScriptPath", "Contents/Resources/Packed").resource("Packed/data.fls", archive);
    game.start();
    EXPECT_TRUE(game.waitFor("No module named init"));
    game.stop();
}

TEST(WorkingCopy, FollowsTheBundlesVersions) {
    GameRun game("");
    for (const char* key : {"WindowWidth", "WindowHeight", "FPS"}) game.setting(key, "");
    for (const char* name : {"init.py", "main.py"}) std::filesystem::remove(game.resources() + "Script/" + name);
    const auto play = [&](const std::string& scriptVersion, const std::string& bundleVersion, const char* word) {
        const std::string main = std::string(
                                     "import C_object\n"
                                     "def Start():\n"
                                     "    C_object.CDisplayLinkDirector.GetInstance().StartAnimation()\n"
                                     "    print 'plays', '") +
                                 word + "'\ndef Loop(time): return 1\n";
        game.resource("Script/data.fls", packed({{"init.py", ""}, {"main.py", main}}));
        game.resource("ini/update.ini", "Version=" + scriptVersion + "\n");
        game.resource("../Info.plist",
                      "<plist><dict><key>CFBundleVersion</key><string>" + bundleVersion + "</string></dict></plist>");
        game.run();
        return game.log();
    };
    const std::string download = game.resources() + "Documents/Resources/download.png";

    EXPECT_THAT(play("1.2.9", "1.0.0", "first"), HasSubstr("plays first"));
    std::ofstream(download) << "a picture of this version";
    EXPECT_THAT(play("1.2.8", "1.0.0", "older"), HasSubstr("plays first"));
    EXPECT_TRUE(std::filesystem::exists(download));
    EXPECT_THAT(play("1.2.10", "1.0.0", "newer"), HasSubstr("plays newer"));
    EXPECT_FALSE(std::filesystem::exists(download));
    EXPECT_THAT(play("1.2.10", "1.0.1", "new bundle"), HasSubstr("plays new bundle"));
    EXPECT_THAT(play("1.2.10", "1.0.1", "same"), HasSubstr("plays new bundle"));

    // A bundle without its scripts takes nothing away, and its version isn't taken for copied.
    std::ofstream(download) << "a picture of this version";
    std::filesystem::remove(game.resources() + "Script/data.fls");
    game.resource("ini/update.ini", "Version=2.0.0\n").run();
    EXPECT_THAT(game.log(), HasSubstr("plays new bundle"));
    EXPECT_TRUE(std::filesystem::exists(download));
    game.resource("Script/data.fls", "half a download").run();
    EXPECT_THAT(game.log(), HasSubstr("plays new bundle"));
    EXPECT_THAT(play("2.0.0", "1.0.1", "complete"), HasSubstr("plays complete"));

    // Loose scripts replace an archive and are replaced by one; what a new version lacks is gone.
    std::filesystem::remove(game.resources() + "Script/data.fls");
    game.resource("Script/main.py",
                  "import C_object\nprint 'plays loose'\ndef Start(): C_object."
                  "CDisplayLinkDirector.GetInstance().StartAnimation()\ndef Loop(time): return 1\n");
    game.resource("Script/init.py", "").resource("ini/update.ini", "Version=3.0.0\n").run();
    EXPECT_THAT(game.log(), HasSubstr("plays loose"));
    for (const char* name : {"init.py", "main.py"}) std::filesystem::remove(game.resources() + "Script/" + name);
    EXPECT_THAT(play("3.0.1", "1.0.1", "packed again"), HasSubstr("plays packed again"));

    // Without a version file only the first start is an update.
    for (const char* folder : {"ini", "Documents"}) std::filesystem::remove_all(game.resources() + folder);
    game.run();
    std::ofstream(download) << "a picture of this version";
    game.run();
    EXPECT_TRUE(std::filesystem::exists(download));

    // As in a folder where the player may not write.
    std::filesystem::remove_all(game.resources() + "Documents");
    game.resource("Documents", "");
    EXPECT_THAT(play("3.0.1", "1.0.1", "without a copy"), HasSubstr("plays without a copy"));
}
