#include "files/FileUtils.h"

#include <atomic>
#include <thread>

#include "FilesTest.h"
#include "platform/Host.h"

using namespace engine;
using Paths = std::vector<std::string>;

namespace {
class FileUtilsTest : public FilesTest {};
}  // namespace

TEST_F(FileUtilsTest, SearchPathDecidesBeforeResolutionOrder) {
    write("first/x.png", "1");
    write("second/hd/x.png", "2");
    write("second/ui/hd/y.png", "3");
    files.setSearchPaths({folder + "first", folder + "second"});
    files.setSearchResolutionsOrder({"hd"});
    EXPECT_EQ(files.fullPathForFilename("x.png"), folder + "first/x.png");
    EXPECT_EQ(files.fullPathForFilename("ui/y.png"), folder + "second/ui/hd/y.png");
    EXPECT_EQ(files.fullPathForFilename("missing.png"), "missing.png");
    EXPECT_EQ(files.searchFullPathForFilename("missing.png"), "");
}

TEST_F(FileUtilsTest, RelativeSearchPathsLieInTheBundle) {
    const std::string bundle = host::bundleFolder() + "/";
    files.setSearchPaths({"a", "/abs"});
    EXPECT_EQ(files.getSearchPaths(), (Paths{bundle + "a/", "/abs/", bundle}));
    files.setSearchPaths({"", "/abs"});
    EXPECT_EQ(files.getSearchPaths(), (Paths{bundle, "/abs/"}));
    files.setResourceRootPath("/game");
    EXPECT_EQ(files.getSearchPaths(), (Paths{"/game/", bundle, bundle + "Contents/Resources/Resources/"}));
}

TEST_F(FileUtilsTest, FindsNamesInWindowsSpellingAndAnyCase) {
    write("Effect/Tex/Fire.PNG", "fire");
    EXPECT_EQ(files.getStringFromFile("effect\\tex\\fire.png"), "fire");
    EXPECT_EQ(files.getStringFromFile(folder + "EFFECT/tex/fire.png"), "fire");
    EXPECT_TRUE(files.isDirectoryExist("effect/TEX"));
    EXPECT_FALSE(files.isFileExist("effect/tex/ice.png"));
    write("Effect/Tex/Ice.PNG", "ice");
    EXPECT_TRUE(files.isFileExist("effect/tex/ice.png"));
}

TEST_F(FileUtilsTest, RemembersWhereANameLedUntilPurged) {
    write("second/x", "2");
    files.setSearchPaths({folder + "first", folder + "second"});
    EXPECT_EQ(files.fullPathForFilename("x"), folder + "second/x");
    write("first/x", "1");
    EXPECT_EQ(files.fullPathForFilename("x"), folder + "second/x");
    files.purgeCachedEntries();
    EXPECT_EQ(files.fullPathForFilename("x"), folder + "first/x");
}

TEST_F(FileUtilsTest, ReadsWholeFiles) {
    write("a.txt", std::string("ab\0cd", 5));
    EXPECT_EQ(files.getDataFromFile("a.txt").text(), std::string("ab\0cd", 5));
    EXPECT_EQ(files.getData("a.txt", true, false).text(), std::string("ab\0cd\0", 6));
    EXPECT_EQ(files.getStringFromFile("a.txt"), "ab");
    for (const char* name : {"", "missing", "."}) EXPECT_TRUE(files.getDataFromFile(name).isNull()) << name;
    EXPECT_EQ(files.getFileSize("a.txt"), 5);
    EXPECT_EQ(files.getFileSize("missing"), 0);
    EXPECT_EQ(files.getFileSize(folder + "missing"), -1);
}

TEST_F(FileUtilsTest, MakesMovesAndRemovesFolders) {
    EXPECT_TRUE(files.createDirectory(folder + "a/b/c/"));
    EXPECT_TRUE(std::filesystem::is_directory(folder + "a/b/c"));
    write("kept/file", "1");
    std::filesystem::create_directory_symlink(folder + "kept", folder + "a/link");
    EXPECT_FALSE(files.createDirectory(folder + "kept/file/d"));

    EXPECT_TRUE(files.renameFile(folder, "a", "moved"));
    EXPECT_FALSE(files.renameFile(folder, "a", "moved"));
    EXPECT_FALSE(files.removeDirectory(folder + "moved"));
    EXPECT_TRUE(files.removeDirectory(folder + "moved/"));
    EXPECT_FALSE(files.removeDirectory(folder + "moved/"));
    EXPECT_FALSE(std::filesystem::exists(folder + "moved"));
    EXPECT_TRUE(std::filesystem::exists(folder + "kept/file"));
}

TEST_F(FileUtilsTest, TellsExtensions) {
    EXPECT_EQ(files.getFileExtension("ui/Btn.PNG"), ".png");
    EXPECT_EQ(files.getFileExtension("hero.v2.JSON"), ".json");
    EXPECT_EQ(files.getFileExtension("x.dir/readme"), "");
}

TEST_F(FileUtilsTest, ThreadsFindFilesWhileThePathsChange) {
    write("b/x", "1");
    std::atomic<int> missed = 0;
    std::vector<std::thread> loaders;
    for (int i = 0; i < 3; ++i) {
        loaders.emplace_back([&] {
            for (int round = 0; round < 500; ++round) missed += files.getStringFromFile("B\\X") != "1";
        });
    }
    for (int round = 0; round < 500; ++round) files.setSearchPaths({folder, folder + std::to_string(round)});
    for (std::thread& loader : loaders) loader.join();
    EXPECT_EQ(missed, 0);
}
