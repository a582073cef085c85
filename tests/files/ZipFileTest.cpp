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

/// One stored member "a", whose sizes stand in the zip64 field: both, or only the unpacked one.
static std::string zip64(const std::string& content, uint32_t checksum, bool bothSizes) {
    const auto number = [](uint64_t value, size_t bytes) {
        return std::string(reinterpret_cast<char*>(&value), bytes);
    };
    const std::string size = number(content.size(), 8);
    const std::string extra = number(1, 2) + number(bothSizes ? 16 : 8, 2) + size + (bothSizes ? size : "");
    const std::string facts = number(45, 2) + number(0, 8) + number(checksum, 4) +
                              number(bothSizes ? UINT32_MAX : content.size(), 4) + number(UINT32_MAX, 4) +
                              number(1, 2) + number(extra.size(), 2);
    const std::string member = "PK\3\4" + facts + "a" + extra + content;
    const std::string list = "PK\1\2" + number(45, 2) + facts + std::string(14, '\0') + "a" + extra;
    return member + list + "PK\5\6" + number(0, 4) + number(1, 2) + number(1, 2) + number(list.size(), 4) +
           number(member.size(), 4) + number(0, 2);
}

TEST_F(ZipFileTest, ReadsZip64MembersAndChecksThem) {
    const uint32_t checksum = crc32(0, reinterpret_cast<const Bytef*>("hello"), 5);
    for (const bool bothSizes : {false, true}) {
        ZipFile whole(write("whole.zip", zip64("hello", checksum, bothSizes)));
        EXPECT_EQ(member(whole, "a"), "hello") << bothSizes;
        ZipFile damaged(write("damaged.zip", zip64("jello", checksum, bothSizes)));
        EXPECT_EQ(member(damaged, "a"), "none") << bothSizes;
    }
}
