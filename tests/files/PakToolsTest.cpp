#include "files/pakTools.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "files/PakSet.h"
#include "files/PakWriter.h"
#include "files/packing.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

class PakToolsTest : public testing::Test {
protected:
    void SetUp() override {
        fs::remove_all(folder);
        CCf_SetDecompressMode(2);
        writeFile(folder + "old/a.txt", std::string(5000, 'a'));
        writeFile(folder + "old/sub/b.txt", "b");
        writeFile(folder + "old/notes.scc", "not for the game");
        writeFile(folder + "old/sub/empty.txt", "");
        writeFile(folder + "new/a.txt", std::string(5000, 'a'));
        writeFile(folder + "new/sub/b.txt", "B");
        writeFile(folder + "new/c.txt", "c");
        EXPECT_TRUE(packFolder(folder + "old.pak", folder + "old"));
        EXPECT_TRUE(packFolder(folder + "new.pak", folder + "new"));
    }
    void TearDown() override {
        closeAllPaks();
        CCf_SetDecompressMode(0);
    }

    /// As a game reads it.
    std::string element(const std::string& archive, const std::string& name) {
        writeFile(folder + "list", archive + "\n");
        loadPakList(folder + "list", "Package");
        PakElementHandle handle;
        return PakSet::findElement(name, handle) ? std::string(PakSet::loadElement(handle).text()) : "none";
    }

    std::string folder = tempFolder() + "/paks/";
};

}  // namespace

TEST_F(PakToolsTest, PacksFoldersThatGamesRead) {
    EXPECT_EQ(element(folder + "old.pak", "a.txt"), std::string(5000, 'a'));
    EXPECT_EQ(element(folder + "old.pak", "SUB/b.txt"), "b");
    EXPECT_EQ(element(folder + "old.pak", "notes.scc"), "none");
    EXPECT_LT(fs::file_size(folder + "old.pak"), 1000U) << "packed";

    EXPECT_TRUE(unpackAll(folder + "old.pak", folder + "out"));
    EXPECT_EQ(readFile(folder + "out/a.txt"), std::string(5000, 'a'));
    EXPECT_EQ(readFile(folder + "out/sub/b.txt"), "b");
}

TEST_F(PakToolsTest, CombinesArchivesAndMakesPatches) {
    EXPECT_TRUE(packPatch(folder + "patch.pak", {folder + "old.pak"}, {folder + "new.pak"}));
    EXPECT_EQ(element(folder + "patch.pak", "a.txt"), "none") << "unchanged";
    EXPECT_EQ(element(folder + "patch.pak", "c.txt"), "c");

    EXPECT_TRUE(PackCombin(folder + "old.pak", folder + "patch.pak"));
    EXPECT_EQ(element(folder + "old.pak", "a.txt"), std::string(5000, 'a'));
    EXPECT_EQ(element(folder + "old.pak", "sub/b.txt"), "B");
    EXPECT_EQ(element(folder + "old.pak", "c.txt"), "c");
}

TEST_F(PakToolsTest, AFailureLeavesTheTargetAsItWas) {
    const std::string before = readFile(folder + "old.pak");
    EXPECT_FALSE(PackCombin(folder + "old.pak", folder + "none.pak"));
    std::string damaged = readFile(folder + "new.pak");
    damaged.resize(damaged.size() / 2);
    writeFile(folder + "damaged.pak", damaged);
    EXPECT_FALSE(PackCombin(folder + "old.pak", folder + "damaged.pak"));
    EXPECT_EQ(readFile(folder + "old.pak"), before);
    EXPECT_FALSE(packFolder(folder + "x.pak", folder + "no such folder"));

    // Names from an archive that somebody else made.
    std::string table = readFile(folder + "old.pak.txt");
    table.replace(table.find("\\a.txt"), 6, "\\..\\up");
    writeFile(folder + "old.pak.txt", table);
    EXPECT_FALSE(unpackAll(folder + "old.pak", folder + "out"));
    EXPECT_FALSE(fs::exists(folder + "up"));
}
