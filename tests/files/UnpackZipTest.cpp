#include "files/unpackZip.h"

#include <zip.h>

#include <filesystem>

#include "FilesTest.h"
#include "support/files.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

class UnpackZipTest : public FilesTest {
protected:
    /// An archive of files that all say "new"; `mode` is that of the last.
    std::string archive(const std::vector<std::string>& names, unsigned mode = 0100644) {
        const std::string path = folder + "update.zip";
        const zipFile zip = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
        for (const std::string& name : names) {
            zip_fileinfo info{};
            if (name == names.back()) info.external_fa = static_cast<uLong>(mode) << 16;
            zipOpenNewFileInZip(zip, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 6);
            if (!name.ends_with('/')) zipWriteInFileInZip(zip, "new", 3);
            zipCloseFileInZip(zip);
        }
        zipClose(zip, nullptr);
        return path;
    }
    std::string message;
};

}  // namespace

TEST_F(UnpackZipTest, WritesFilesAndFolders) {
    write("game/a.txt", "old");
    const std::string path = archive({"a.txt", "empty/", "ui\\b.txt"});
    EXPECT_TRUE(unpackZip(path, folder + "game", false, message));
    EXPECT_EQ(message, "success");
    EXPECT_EQ(files.getStringFromFile(folder + "game/a.txt"), "old");
    EXPECT_EQ(files.getStringFromFile(folder + "game/ui/b.txt"), "new");
    EXPECT_TRUE(fs::is_directory(folder + "game/empty"));
    EXPECT_TRUE(unpackZip(path, folder + "game", true, message));
    EXPECT_EQ(files.getStringFromFile(folder + "game/a.txt"), "new");
}

TEST_F(UnpackZipTest, RefusesWhatLeadsOutOfTheFolder) {
    for (const char* name : {"../evil", "ui/../../evil", "..\\evil", "/tmp/evil", "C:\\evil"}) {
        EXPECT_FALSE(unpackZip(archive({"good", name}), folder + "game", true, message)) << name;
        EXPECT_EQ(message, std::string("leads out of the folder: ") + name);
    }
    EXPECT_FALSE(unpackZip(archive({"good", "link"}, 0120777), folder + "game", true, message));
    EXPECT_FALSE(fs::exists(folder + "game/good"));
    EXPECT_FALSE(unpackZip(folder + "missing.zip", folder + "game", true, message));
    EXPECT_EQ(message, "Open file failed!:" + folder + "missing.zip");
}

TEST_F(UnpackZipTest, HalfAListOfFilesIsNoSuccess) {
    const std::string path = archive({"a", "b"});
    std::string bytes = readFile(path);
    bytes[bytes.rfind("PK\1\2")] = 'x';
    writeFile(path, bytes);
    EXPECT_FALSE(unpackZip(path, folder + "game", true, message));
    EXPECT_FALSE(fs::exists(folder + "game/a"));
}
