#include "files/CCEncryptFile.h"

#include "base/ByteReader.h"
#include "base/log.h"
#include "files/CCAloneFile.h"
#include "files/packing.h"

namespace engine {

/// The header's first field that a file is too short for, or null.
static const char* missingField(size_t fileSize) {
    return fileSize < 4 ? "compressed mode" : fileSize < 8 ? "orignalSize" : fileSize < 12 ? "compressedSize" : nullptr;
}

int CCEncryptFile::Open(const std::string& path) {
    Close();
    CCAloneFile file;
    if (!file.Open(path, "rb")) return 0;
    const Data bytes = file.TakeContent();
    if (bytes.isNull()) return 0;

    const int result = decode(bytes.text());
    const char* missing = result == 0 ? missingField(bytes.getSize()) : nullptr;
    if (missing) logDebugError("ERROR: can not read %s:'%s'.", missing, path.c_str());
    return result;
}

int CCEncryptFile::OpenFromMemory(const void* bytes, size_t size) {
    Close();
    const int result = decode({static_cast<const char*>(bytes), size});
    const char* missing = result == 0 ? missingField(size) : nullptr;
    if (missing) logDebugError("ERROR: can not read raw data %s", missing);
    return result;
}

int CCEncryptFile::decode(std::string_view file) {
    ByteReader reader(file);
    if (reader.text(3) != std::string_view("QZ\0", 3)) return -1;
    const auto mode = reader.read<uint8_t>();
    const auto decodedSize = reader.read<int32_t>();
    const auto packedSize = reader.read<uint32_t>();
    const uint8_t* packed = reader.take(packedSize);
    if (!reader.ok() || decodedSize < 0) return 0;

    _content = decodeContent(packed, packedSize, decodedSize, mode);
    _size = _content.getSize();
    return _content.getBytes() ? 1 : 0;
}

}  // namespace engine
