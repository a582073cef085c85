#include "FilesTest.h"
#include "PakBuilder.h"
#include "files/CCEncryptFile.h"
#include "files/CCPackFile.h"
#include "files/fileHash.h"
#include "packed.h"

using namespace engine;

namespace {

class PackedResourcesTest : public FilesTest {
protected:
    int load(const std::string& list) { return loadPakList(write("paklist.ini", list), "paks"); }
};

const std::string text = [] {
    std::string result;
    for (int i = 0; i < 500; ++i) result += "line " + std::to_string(i * i) + "\n";
    return result;
}();

}  // namespace

TEST(FileHash, NormalisesPaths) {
    for (const char* same : {"abc", "ABC", "./abc", "/abc"}) EXPECT_EQ(hashFileName(same), 3989646898u) << same;
    for (const char* same : {"a/b", "A\\B", "/a/b", "/a//b"}) EXPECT_EQ(hashFileName(same), 3989650569u) << same;
    EXPECT_EQ(hashFileName(""), 305419896u);
    EXPECT_NE(hashFileName("//a"), hashFileName("/a"));
    EXPECT_NE(hashFileName("a/"), hashFileName("a"));
    EXPECT_EQ(hashedFileName("abc"), "398/9646898.qze");
    EXPECT_EQ(hashStringNoCase("ABC"), hashFileName("abc"));
    EXPECT_EQ(hashBuffer("abc", 3), hashString("abc"));
}

TEST_F(PackedResourcesTest, EncipheredFilesAreFoundByTheirHashedName) {
    write("189/1686140.qze", std::string("QZ\0\0\x04\0\0\0\x04\0\0\0tdqw", 16));
    EXPECT_FALSE(files.isFileExist("test.txt"));
    CCf_EnableEncryptFiles(true);
    EXPECT_TRUE(files.isFileExist("test.txt"));
    EXPECT_EQ(files.getStringFromFile("test.txt"), "test");
    // Something else of that name in an earlier search path is passed over.
    write("patch/189/1686140.qze", "no enciphered file");
    files.addSearchPath(folder + "patch", true);
    EXPECT_EQ(files.getStringFromFile("test.txt"), "test");
}

TEST_F(PackedResourcesTest, EncipheredFilesOfEveryModeDecode) {
    for (const uint8_t mode : {0, 1, 2, 4, 8}) {
        const std::string image = enciphered(text, mode);
        CCEncryptFile file;
        ASSERT_EQ(file.OpenFromMemory(image.data(), image.size()), 1) << int(mode);
        EXPECT_EQ(file.TakeContent().text(), text);

        std::string larger = image;
        larger[6] = 0x7F;  // claims gigabytes
        EXPECT_EQ(file.OpenFromMemory(larger.data(), larger.size()), 0);
        std::string smaller = image;
        smaller[5] = 0;  // claims less than there is
        // LZMA streams have no end of their own.
        EXPECT_EQ(file.OpenFromMemory(smaller.data(), smaller.size()), mode == 4 ? 1 : 0);
        EXPECT_EQ(file.OpenFromMemory(image.data(), image.size() - 1), 0);
    }
    EXPECT_EQ(packed(text, 2), packed(text, 8));
}

TEST_F(PackedResourcesTest, ArchiveElementsReadLikeFiles) {
    const std::string coded = packed(text, PackingMode::POSITION_CODE);
    const std::string compressed = packed(text, PackingMode::LZMA);
    const uint32_t anyBit27 = 0x08000000;
    write("one.pak", PakBuilder()
                         .add("plain.txt", "one")
                         .add("coded.txt", coded, text.size(), PakIndexEntry::POSITION_CODED | anyBit27)
                         .add("lzma.txt", compressed, text.size(), PakIndexEntry::COMPRESSED)
                         .add("wrong.txt", compressed, text.size() + 1, PakIndexEntry::COMPRESSED)
                         .bytes());
    write("two.pak", PakBuilder().add("plain.txt", "two").add("only/in/two.txt", "2").bytes());
    CCf_SetDecompressMode(2);
    EXPECT_EQ(load("\nmissing.pak\r\none.pak\r\n" + folder + "two.pak"), 1);

    EXPECT_EQ(files.getStringFromFile("plain.txt"), "one");
    EXPECT_EQ(files.getStringFromFile("Only\\in\\TWO.txt"), "2");
    EXPECT_EQ(files.getStringFromFile("coded.txt"), text);
    EXPECT_EQ(files.getStringFromFile("lzma.txt"), text);
    EXPECT_TRUE(files.getDataFromFile("wrong.txt").isNull());
    EXPECT_TRUE(files.isFileExist("plain.txt"));
    EXPECT_FALSE(files.isFileExist("other.txt"));
    CCf_SetDecompressMode(0);
}

TEST_F(PackedResourcesTest, AnOpenElementHasAPositionAndOutlivesItsArchive) {
    write("one.pak", PakBuilder().add("a", "0123456789").bytes());
    load("one.pak");
    CCPackFile file;
    ASSERT_TRUE(file.Open("a"));
    closeAllPaks();
    char bytes[20];
    EXPECT_EQ(file.Seek(-4, 2), 6);
    EXPECT_EQ(file.Read(bytes, 20), 4);
    EXPECT_EQ(std::string(bytes, 4), "6789");
    EXPECT_EQ(file.Read(bytes, 20), 0);
    EXPECT_EQ(file.Seek(-5, 0), 0);
    EXPECT_EQ(file.Seek(INT64_MAX, 1), 10);
    EXPECT_EQ(file.Seek(1, 7), 10);
    EXPECT_EQ(file.Write("x", 1), 0);
    EXPECT_FALSE(file.Open("a"));
}

TEST_F(PackedResourcesTest, ManyArchivesAndElementsAreReadable) {
    PakBuilder large;
    for (int i = 0; i < 70000; ++i) large.add(std::to_string(i), std::to_string(i));
    write("0.pak", large.bytes());
    std::string list = "0.pak\n";
    for (int i = 1; i < 40; ++i) {
        write(std::to_string(i) + ".pak", PakBuilder().add("in" + std::to_string(i), std::to_string(i)).bytes());
        list += std::to_string(i) + ".pak\n";
    }
    load(list);
    for (int i = 0; i < 70000; i += 997) EXPECT_EQ(files.getStringFromFile(std::to_string(i)), std::to_string(i));
    for (int i = 1; i < 40; ++i) EXPECT_EQ(files.getStringFromFile("in" + std::to_string(i)), std::to_string(i));
}
