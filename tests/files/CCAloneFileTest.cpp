#include "files/CCAloneFile.h"

#include "FilesTest.h"

using namespace engine;

namespace {
class CCAloneFileTest : public FilesTest {};
}  // namespace

TEST_F(CCAloneFileTest, WritesAndReadsBack) {
    ICCFile* file = CCf_CreateFile(folder + "a");
    ASSERT_TRUE(file);
    EXPECT_EQ(CCf_Write("0123456789", 5, 2, file), 10);
    EXPECT_EQ(CCf_GetSize(file), 10);
    EXPECT_EQ(CCf_Seek(file, 2, 0), 2);
    char bytes[12];
    EXPECT_EQ(CCf_Read(bytes, 4, 3, file), 8);
    EXPECT_EQ(CCf_Seek(file, 0, 0), 0);
    EXPECT_EQ(std::string(reinterpret_cast<const char*>(file->GetBuffer()), 10), "0123456789");
    EXPECT_TRUE(CCf_IsEnd(file));
    CCf_Close(file);
    EXPECT_FALSE(CCf_CreateFile(folder + "missing/a"));
}

TEST_F(CCAloneFileTest, RefusesPathsOfMaxPathAndMore) {
    const std::string path = folder + std::string(MAX_PATH - 1 - folder.size() - 1, '/') + "a";
    write("a", "x");
    CCAloneFile file;
    EXPECT_TRUE(file.Open(path, "rb"));
    EXPECT_FALSE(file.Open("/" + path, "rb"));
}
