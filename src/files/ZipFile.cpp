#include "files/ZipFile.h"

#include <sys/stat.h>
#include <unzip.h>

#include <algorithm>
#include <climits>
#include <cstdio>
#include <cstring>

#include "base/ByteReader.h"
#include "files/FileUtils.h"

namespace engine {

/// Some versions of minizip don't see the packed size of a zip64 member. They ask for more than the file holds, and
/// give up unless they get it.
static zlib_filefunc64_def fileFunctions() {
    zlib_filefunc64_def functions;
    fill_fopen64_filefunc(&functions);
    functions.zread_file = [](void*, void* file, void* bytes, uLong size) -> uLong {
        const size_t count = std::fread(bytes, 1, size, static_cast<FILE*>(file));
        if (count == 0) return 0;
        std::memset(static_cast<char*>(bytes) + count, 0, size - count);
        return size;
    };
    return functions;
}

ZipFile::ZipFile(const std::string& path, const std::string& prefix) {
    zlib_filefunc64_def functions = fileFunctions();
    _archive = unzOpen2_64(FileUtils::getInstance()->getSuitableFOpen(path).c_str(), &functions);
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
    zlib_filefunc64_def functions = fileFunctions();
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

/// A zip64 member has its size among the extra fields, where some versions of minizip don't look.
static uint64_t sizeOf(const unz_file_info64& info, std::string_view extraFields) {
    constexpr uint16_t zip64Field = 1;
    ByteReader reader(extraFields);
    while (info.uncompressed_size == UINT32_MAX && reader.ok() && reader.left() > 0) {
        const auto kind = reader.read<uint16_t>();
        const auto length = reader.read<uint16_t>();
        if (kind == zip64Field) return reader.read<uint64_t>();
        reader.skip(length);
    }
    return info.uncompressed_size;
}

/// Of the member the archive's cursor stands on. minizip checks only those whose size it knows.
static bool hasRightChecksum(void* archive, const Data& content) {
    unz_file_info64 info;
    if (unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) return false;
    const auto size = static_cast<uint64_t>(content.getSize());
    return info.uncompressed_size == size || crc32_z(0, content.getBytes(), size) == info.crc;
}

/// The name of the member the archive's cursor stands on.
static std::string currentName(void* archive, uint64_t* size, bool* isLink = nullptr) {
    char name[UINT16_MAX + 1];  // the longest that the format allows
    char extra[UINT16_MAX];
    unz_file_info64 info;
    if (unzGetCurrentFileInfo64(archive, &info, name, sizeof(name), extra, sizeof(extra), nullptr, 0) != UNZ_OK)
        return "";
    if (size) *size = sizeOf(info, {extra, info.size_file_extra});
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
    const bool intact =
        unzCloseCurrentFile(_archive) == UNZ_OK && length == member.size && hasRightChecksum(_archive, content);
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
