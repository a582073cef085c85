#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "files/flsArchive.h"
#include "platform/Host.h"
#include "support/GameRun.h"
#include "support/tempFolder.h"

using testing::HasSubstr;

/// The game's scripts, packed by the ordinary zip tool and converted.
static std::string packedScripts() {
    const std::string folder = tempFolder() + "/scripts/";
    std::filesystem::create_directories(folder + "pack");
    std::ofstream(folder + "init.py") << "";
    std::ofstream(folder + "pack/__init__.py") << "name = 'package'\r\n";
    std::ofstream(folder + "pack/part.py") << "def say(): print 'part of the', __import__('pack').name\n";
    std::ofstream(folder + "main.py") << "import C_object, pack.part\n"
                                         "def Start():\n"
                                         "    pack.part.say()\n"
                                         "    print __file__.endswith('data.fls/main.py')\n"
                                         "    C_object.CDisplayLinkDirector.GetInstance().StartAnimation()\n"
                                         "def Loop(time): return 1\n";
    const std::string before = std::filesystem::current_path();
    std::filesystem::current_path(folder);
    engine::host::runProgram({"zip", "-qr", "../scripts.zip", "."});
    std::filesystem::current_path(before);
    EXPECT_TRUE(engine::zipToFlsFile(tempFolder() + "/scripts.zip"));
    std::ifstream file(tempFolder() + "/scripts.fls", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(ScriptArchive, RunsLikeItsFiles) {
    GameRun game("print 'the wrong main'");
    game.setting("ScriptPath", "Contents/Resources/Packed").resource("Packed/data.fls", packedScripts());
    game.run();
    EXPECT_EQ(game.status(), 0);
    EXPECT_THAT(game.log(), HasSubstr("part of the package\nTrue\n"));
}

TEST(ScriptArchive, DamageIsReportedAndTheProgramLives) {
    std::string archive = packedScripts();
    archive.pop_back();
    GameRun game("print 'the wrong main'");
    game.setting("ScriptPath", "Contents/Resources/Packed").resource("Packed/data.fls", archive);
    game.start();
    EXPECT_TRUE(game.waitFor("No module named init"));
    game.stop();
}
