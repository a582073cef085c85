#include "files/CCEncryptFile.h"

#include "base/ByteReader.h"
#include "base/log.h"
#include "files/CCAloneFile.h"
#include "files/packing.h"

namespace engine {

static constexpr std::string_view magic("QZ\0", 3);

/// The header's first field that a file is too short for, or null.
static const char* missingField(size_t fileSize) {
    return fileSize < 4 ? "compressed mode" : fileSize < 8 ? "orignalSize" : fileSize < 12 ? "compressedSize" : nullptr;
}

int CCEncryptFile::Open(const std::string& path) {
    Close();
    CCAloneFile file;
    if (!file.Open(path, "rb")) return 0;
    Data bytes = file.TakeContent();
    if (bytes.isNull()) return 0;

    const char* missing = missingField(bytes.getSize());
    const int result = decode(std::move(bytes));
    if (result == 0 && missing) logDebugError("ERROR: can not read %s:'%s'.", missing, path.c_str());
    return result;
}

int CCEncryptFile::OpenFromMemory(const void* bytes, size_t size) {
    Close();
    Data copy;
    copy.copy(bytes, static_cast<int64_t>(size));
    const int result = decode(std::move(copy));
    const char* missing = missingField(size);
    if (result == 0 && missing) logDebugError("ERROR: can not read raw data %s", missing);
    return result;
}

int CCEncryptFile::decode(Data file) {
    ByteReader reader(file.text());
    if (reader.text(3) != magic) return -1;
    const auto mode = reader.read<uint8_t>();
    const auto decodedSize = reader.read<int32_t>();
    const auto packedSize = reader.read<uint32_t>();
    const size_t offset = reader.position();
    if (!reader.skip(packedSize) || !reader.ok() || decodedSize < 0) return 0;

    _content = decodeContent(std::move(file), offset, packedSize, decodedSize, mode);
    _size = _content.getSize();
    return _content.getBytes() ? 1 : 0;
}

std::string CCEncryptFile::encipher(std::string_view content, uint8_t mode) {
    if (content.size() > INT32_MAX) return "";
    const Data packed = encodeContent(content, mode);
    if (packed.isNull()) return "";
    const uint32_t sizes[] = {static_cast<uint32_t>(content.size()), static_cast<uint32_t>(packed.getSize())};
    std::string file = std::string(magic) + static_cast<char>(mode);
    return file.append(reinterpret_cast<const char*>(sizes), sizeof sizes).append(packed.text());
}

}  // namespace engine
