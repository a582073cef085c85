#include "files/FileUtils.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

/// A folder of its own for each test, which ends with it.
class FileUtilsTest : public testing::Test {
protected:
    FileUtilsTest() {
        char name[] = "/tmp/files-XXXXXX";
        folder = std::string(mkdtemp(name)) + "/";
    }
    ~FileUtilsTest() override {
        std::filesystem::remove_all(folder);
        FileUtils::destroyInstance();
    }

    void write(const std::string& name, const std::string& content) {
        std::filesystem::create_directories(std::filesystem::path(folder + name).parent_path());
        std::ofstream(folder + name, std::ios::binary) << content;
    }

    std::string folder;
    FileUtils& files = *FileUtils::getInstance();
};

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

TEST_F(FileUtilsTest, FindsNamesInWindowsSpellingAndAnyCase) {
    write("Effect/Tex/Fire.PNG", "fire");
    files.setSearchPaths({folder});
    EXPECT_EQ(files.getStringFromFile("effect\\tex\\fire.png"), "fire");
    EXPECT_EQ(files.getStringFromFile(folder + "EFFECT/tex/fire.png"), "fire");
    EXPECT_FALSE(files.isFileExist("effect/tex/ice.png"));
    write("Effect/Tex/Ice.PNG", "ice");
    EXPECT_TRUE(files.isFileExist("effect/tex/ice.png"));
}

TEST_F(FileUtilsTest, ReadsWholeFiles) {
    write("a.txt", std::string("ab\0cd", 5));
    files.setSearchPaths({folder});
    EXPECT_EQ(files.getDataFromFile("a.txt").text(), std::string("ab\0cd", 5));
    EXPECT_EQ(files.getData("a.txt", true, false).text(), std::string("ab\0cd\0", 6));
    EXPECT_EQ(files.getStringFromFile("a.txt"), "ab");
    EXPECT_TRUE(files.getDataFromFile("").isNull());
    EXPECT_TRUE(files.getDataFromFile("missing").isNull());
}
