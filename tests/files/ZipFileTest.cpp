#include "files/ZipFile.h"

#include <zlib.h>

#include "FilesTest.h"
#include "files/compressedFiles.h"
#include "sampleZip.h"

using namespace engine;

namespace {

class ZipFileTest : public FilesTest {
protected:
    static std::string text(unsigned char* bytes, int64_t size) {
        Data data;
        data.fastSet(bytes, size);
        return bytes ? std::string(data.text()) : "none";
    }
    static std::string member(ZipFile& zip, const std::string& name) {
        int64_t size;
        unsigned char* bytes = zip.getFileData(name, &size);
        return text(bytes, size);
    }
};

}  // namespace

TEST_F(ZipFileTest, ReadsMembersFromDiskAndMemory) {
    std::string digits;
    for (int i = 0; i < 30; ++i) digits += "0123456789";
    const std::string bytes = sampleZip();
    ZipFile zip(write("a.zip", bytes));
    EXPECT_EQ(member(zip, "a.txt"), digits);
    EXPECT_EQ(zip.getFirstFilename() + " " + zip.getNextFilename() + zip.getNextFilename(), "a.txt images/b");
    EXPECT_TRUE(zip.setFilter("images/"));
    EXPECT_EQ(member(zip, "images/b"), "test");
    EXPECT_EQ(member(zip, "a.txt"), "none");

    const auto inMemory = ZipFile::createWithBuffer(bytes.data(), bytes.size());
    ASSERT_TRUE(inMemory);
    EXPECT_EQ(member(*inMemory, "a.txt"), digits);
    EXPECT_FALSE(ZipFile::createWithBuffer("no zip", 6));
    int64_t size;
    EXPECT_EQ(text(files.getFileDataFromZip(folder + "A.ZIP", "images/b", &size), 4), "test");
    EXPECT_FALSE(files.getFileDataFromZip(folder + "missing.zip", "images/b", &size));
}

TEST_F(ZipFileTest, RefusesDamagedMembers) {
    std::string bytes = sampleZip();
    bytes.replace(bytes.find("btest") + 1, 1, "r");
    ZipFile zip(write("a.zip", bytes));
    EXPECT_EQ(member(zip, "images/b"), "none");
}

TEST_F(ZipFileTest, InflatesGZipFiles) {
    const std::string content(3 << 20, 'a');
    const std::string path = folder + "a.gz";
    const gzFile file = gzopen(path.c_str(), "wb");
    gzwrite(file, content.data(), content.size());
    gzclose(file);
    EXPECT_TRUE(ZipUtils::isGZipFile("a.gz"));
    unsigned char* bytes;
    const int64_t length = ZipUtils::inflateGZipFile(path, &bytes);
    EXPECT_EQ(text(bytes, length), content);
    std::filesystem::resize_file(path, std::filesystem::file_size(path) - 9);
    EXPECT_EQ(ZipUtils::inflateGZipFile(path, &bytes), -1);
}
