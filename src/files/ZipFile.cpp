#include "files/ZipFile.h"

#include <sys/stat.h>
#include <unzip.h>

#include <algorithm>
#include <climits>
#include <cstdio>

#include "files/FileUtils.h"

namespace engine {

ZipFile::ZipFile(const std::string& path, const std::string& prefix)
    : _archive(unzOpen64(FileUtils::getInstance()->getSuitableFOpen(path).c_str())) {
    setFilter(prefix);
}

ZipFile::ZipFile(void* archive) : _archive(archive) {
    setFilter("");
}

std::unique_ptr<ZipFile> ZipFile::createWithBuffer(const void* bytes, size_t length) {
    if (!bytes || length == 0) return nullptr;
    struct Buffer {
        void* bytes;
        size_t length;
    } buffer{const_cast<void*>(bytes), length};
    zlib_filefunc64_def functions;
    fill_fopen64_filefunc(&functions);
    functions.opaque = &buffer;
    functions.zopen64_file = [](void* opaque, const void*, int) -> void* {
        const auto* opened = static_cast<Buffer*>(opaque);
        return fmemopen(opened->bytes, opened->length, "rb");
    };
    void* archive = unzOpen2_64("", &functions);
    return archive ? std::unique_ptr<ZipFile>(new ZipFile(archive)) : nullptr;
}

ZipFile::~ZipFile() {
    if (_archive) unzClose(_archive);
}

/// The name of the member the archive's cursor stands on.
static std::string currentName(void* archive, uint64_t* size, bool* isLink = nullptr) {
    char name[UINT16_MAX + 1];  // the longest that the format allows
    unz_file_info64 info;
    if (unzGetCurrentFileInfo64(archive, &info, name, sizeof(name), nullptr, 0, nullptr, 0) != UNZ_OK) return "";
    if (size) *size = info.uncompressed_size;
    // Archives made on systems with such links keep the file's mode in the upper half.
    if (isLink) *isLink = S_ISLNK(info.external_fa >> 16);
    return name;
}

bool ZipFile::setFilter(const std::string& prefix) {
    if (!_archive) return false;
    _members.clear();
    for (int status = unzGoToFirstFile(_archive); status == UNZ_OK; status = unzGoToNextFile(_archive)) {
        uint64_t size = 0;
        bool isLink = false;
        unz64_file_pos position;
        const std::string name = currentName(_archive, &size, &isLink);
        if (name.compare(0, prefix.size(), prefix) != 0 || unzGetFilePos64(_archive, &position) != UNZ_OK) continue;
        _members[name] = {position.pos_in_zip_directory, position.num_of_file, size, isLink};
    }
    return true;
}

bool ZipFile::isLink(const std::string& name) const {
    const auto member = _members.find(name);
    return member != _members.end() && member->second.isLink;
}

unsigned char* ZipFile::getFileData(const std::string& name, int64_t* size) {
    if (size) *size = 0;
    const auto member = _members.find(name);
    return member == _members.end() ? nullptr : read(member->second).takeBuffer(size);
}

Data ZipFile::read(const Member& member) {
    const unz64_file_pos position{member.directoryPosition, member.number};
    if (unzGoToFilePos64(_archive, &position) != UNZ_OK || unzOpenCurrentFile(_archive) != UNZ_OK) return {};

    // The size is only the archive's claim: the buffer grows with what really comes.
    const uint64_t firstPiece = 1 << 20;
    Data content = Data::allocate(std::min(member.size, firstPiece));
    uint64_t length = 0;
    while (length < member.size && content.getBytes()) {
        if (length == static_cast<uint64_t>(content.getSize())) {
            Data larger = Data::allocate(std::min(member.size, length * 2));
            if (larger.getBytes()) std::memcpy(larger.getBytes(), content.getBytes(), length);
            content = std::move(larger);
            continue;
        }
        const uint64_t room = std::min<uint64_t>(content.getSize() - length, INT_MAX);
        const int count = unzReadCurrentFile(_archive, content.getBytes() + length, static_cast<unsigned>(room));
        if (count <= 0) break;
        length += count;
    }
    // Closing checks the checksum.
    const bool intact = unzCloseCurrentFile(_archive) == UNZ_OK && length == member.size;
    return intact ? std::move(content) : Data();
}

std::string ZipFile::getFirstFilename() {
    return _archive && unzGoToFirstFile(_archive) == UNZ_OK ? currentName(_archive, nullptr) : "";
}

std::string ZipFile::getNextFilename() {
    return _archive && unzGoToNextFile(_archive) == UNZ_OK ? currentName(_archive, nullptr) : "";
}

uint64_t ZipFile::getClaimedCount() const {
    unz_global_info64 info;
    return _archive && unzGetGlobalInfo64(_archive, &info) == UNZ_OK ? info.number_entry : 0;
}

}  // namespace engine
