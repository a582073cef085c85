#include "files/pakTools.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "files/CCEncryptFile.h"
#include "files/PakSet.h"
#include "files/fileHash.h"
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
    fs::remove(folder + "old.pak.txt");
    EXPECT_FALSE(unpackAll(folder + "old.pak", folder + "out"));
    EXPECT_TRUE(unpackElement(folder + "old.pak", "sub/b.txt", folder + "single"));
    EXPECT_EQ(readFile(folder + "single"), "b");
    EXPECT_FALSE(unpackElement(folder + "old.pak", "c.txt", folder + "single"));
}

TEST_F(PakToolsTest, LinksArePackedUnderTheirOwnNames) {
    fs::create_symlink("../new/c.txt", folder + "old/link.txt");
    fs::create_symlink("../new/sub", folder + "old/shared");
    EXPECT_TRUE(packFolder(folder + "old.pak", folder + "old/"));
    EXPECT_EQ(element(folder + "old.pak", "link.txt"), "c");
    EXPECT_EQ(element(folder + "old.pak", "shared/b.txt"), "B");
}

TEST_F(PakToolsTest, EnciphersFolders) {
    for (const int mode : {0, 1, 2}) {
        CCf_SetDecompressMode(mode);
        EXPECT_TRUE(encipherFolder(folder + "out", folder + "old"));
        CCEncryptFile file;
        EXPECT_EQ(file.Open(folder + "out/" + hashedFileName("a.txt")), 1) << mode;
        EXPECT_EQ(file.TakeContent().text(), std::string(5000, 'a'));
    }
}

TEST_F(PakToolsTest, RefusesWhatTheFormatsCantHold) {
    writeFile(folder + "new/C.txt", "the same name in another case");
    EXPECT_FALSE(packFolder(folder + "x.pak", folder + "new"));
    EXPECT_FALSE(encipherFolder(folder + "out", folder + "new"));
    fs::resize_file(folder + "old/a.txt", 128 << 20);
    EXPECT_FALSE(packFolder(folder + "x.pak", folder + "old"));
    EXPECT_FALSE(fs::exists(folder + "x.pak"));
}

TEST_F(PakToolsTest, MakesPatchesFromLists) {
    writeFile(folder + "lists/new.ini", "[Package]\r\nPath=\\..\r\n0=new.pak\r\n1=old.pak\r\n");
    EXPECT_TRUE(packPatch(folder + "patch.pak", folder + "old.pak", folder + "lists/new.ini"));
    EXPECT_EQ(element(folder + "patch.pak", "sub/b.txt"), "B") << "of the first archive";
    EXPECT_EQ(element(folder + "patch.pak", "a.txt"), "none");
    writeFile(folder + "lists/new.ini", "[Package]\n");
    EXPECT_FALSE(packPatch(folder + "patch.pak", folder + "old.pak", folder + "lists/new.ini"));
}

TEST_F(PakToolsTest, AnOutdatedNameTableHidesNoChange) {
    fs::copy_file(folder + "old.pak.txt", folder + "new.pak.txt", fs::copy_options::overwrite_existing);
    EXPECT_TRUE(packPatch(folder + "patch.pak", folder + "old.pak", folder + "new.pak"));
    EXPECT_EQ(element(folder + "patch.pak", "sub/b.txt"), "B");
}

TEST_F(PakToolsTest, CombinesArchivesAndMakesPatches) {
    EXPECT_TRUE(packPatch(folder + "patch.pak", folder + "old.pak", folder + "new.pak"));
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
}

TEST_F(PakToolsTest, UnpacksNothingDamagedAndNothingOutsideTheFolder) {
    writeFile(folder + "odd/a.txt", "content");
    EXPECT_TRUE(packFolder(folder + "odd.pak", folder + "odd"));
    std::string damaged = readFile(folder + "odd.pak");
    damaged[damaged.find("content")] = 'C';
    writeFile(folder + "odd.pak", damaged);
    EXPECT_FALSE(unpackAll(folder + "odd.pak", folder + "out"));

    writeFile(folder + "odd/..\\up.txt", "up");
    EXPECT_TRUE(packFolder(folder + "odd.pak", folder + "odd"));
    EXPECT_FALSE(unpackAll(folder + "odd.pak", folder + "out"));
    EXPECT_FALSE(fs::exists(folder + "up.txt"));
}
