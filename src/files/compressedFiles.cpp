#include "files/compressedFiles.h"

#include <zlib.h>

#include <cstdlib>

#include "base/ZipUtils.h"
#include "base/log.h"
#include "files/FileUtils.h"

namespace engine::ZipUtils {

bool isGZipFile(const std::string& name) {
    const Data data = FileUtils::getInstance()->getDataFromFile(name);
    if (data.isNull()) logDebug("Engine: ZipUtils: loading file failed");
    return isGZipBuffer(data.getBytes(), data.getSize());
}

bool isCCZFile(const std::string& name) {
    const Data data = FileUtils::getInstance()->getDataFromFile(name);
    return isCCZBuffer(data.getBytes(), data.getSize());
}

int64_t inflateCCZFile(const std::string& name, unsigned char** out) {
    const Data data = FileUtils::getInstance()->getDataFromFile(name);
    return inflateCCZBuffer(data.getBytes(), data.getSize(), out);
}

int64_t inflateGZipFile(const std::string& path, unsigned char** out) {
    *out = nullptr;
    const gzFile file = gzopen(FileUtils::getInstance()->getSuitableFOpen(path).c_str(), "rb");
    if (!file) return -1;

    size_t capacity = 512 * 1024, length = 0, count = 0;
    auto* buffer = static_cast<unsigned char*>(std::malloc(capacity));
    while (buffer && (count = gzfread(buffer + length, 1, capacity - length, file)) > 0) {
        length += count;
        if (length < capacity) continue;
        capacity *= 2;
        auto* larger = static_cast<unsigned char*>(std::realloc(buffer, capacity));
        if (!larger) std::free(buffer);
        buffer = larger;
    }
    int status;
    gzerror(file, &status);
    gzclose(file);
    if (status == Z_OK && buffer) {
        *out = buffer;
        return static_cast<int64_t>(length);
    }
    std::free(buffer);
    return -1;
}

}  // namespace engine::ZipUtils
