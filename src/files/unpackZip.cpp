#include "files/unpackZip.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "base/Data.h"
#include "files/ZipFile.h"
#include "files/leavesItsFolder.h"
#include "files/replaceFile.h"
#include "files/withSlashes.h"

namespace engine {

namespace fs = std::filesystem;

/// Makes the folders on the way too.
static bool unpackMember(ZipFile& zip, const std::string& member, const fs::path& path, bool overwrite) {
    std::error_code error;
    if (path.filename().empty()) return fs::create_directories(path, error), !error;
    if (!overwrite && fs::exists(path, error)) return true;
    fs::create_directories(path.parent_path(), error);
    int64_t size = 0;
    unsigned char* bytes = zip.getFileData(member, &size);
    Data content;
    content.fastSet(bytes, size);
    return bytes && replaceFile(path.string(), content.text());
}

bool unpackZip(const std::string& archive, const std::string& folder, bool overwrite, std::string& message) {
    ZipFile zip(archive);
    if (!zip.isOpen()) {
        message = "Open file failed!:" + archive;
        return false;
    }
    std::vector<std::string> members;
    for (std::string name = zip.getFirstFilename(); !name.empty(); name = zip.getNextFilename())
        members.push_back(name);
    if (members.size() < zip.getClaimedCount()) {
        message = "damaged list of files: " + archive;
        return false;
    }

    for (const std::string& member : members) {
        if (!leavesItsFolder(withSlashes(member)) && !zip.isLink(member)) continue;
        message = "leads out of the folder: " + member;
        return false;
    }
    for (const std::string& member : members) {
        if (unpackMember(zip, member, fs::path(folder) / withSlashes(member), overwrite)) continue;
        message = "can't unpack: " + member;
        return false;
    }
    message = "success";
    return true;
}

}  // namespace engine
