#include "files/fileHash.h"

#include <algorithm>

#include "files/lowerCase.h"

namespace engine {

/// Takes one character after the other. Archives and file names are made with it, so its result can never change.
class FileHash {
public:
    void add(char character) {
        ++_count;
        const uint32_t sum = _hash + static_cast<uint32_t>(static_cast<int8_t>(character)) * _count;
        _hash = sum % 2147483659u * 4294967279u;
    }
    uint32_t result() const { return _hash ^ 0x12345678; }

private:
    uint32_t _hash = 0;
    uint32_t _count = 0;
};

uint32_t hashFileName(const std::string& path) {
    std::string_view rest = path;
    if (rest.size() >= 2 && rest[0] == '.' && (rest[1] == '/' || rest[1] == '\\')) rest.remove_prefix(2);
    if (!rest.empty() && (rest[0] == '/' || rest[0] == '\\')) rest.remove_prefix(1);

    FileHash hash;
    char previous = 0;
    for (const char character : rest) {
        const char normal = character == '/' ? '\\' : lowerCase(character);
        if (normal != '\\' || previous != '\\') hash.add(normal);
        previous = normal;
    }
    return hash.result();
}

std::string hashedFileName(const std::string& path) {
    const std::string digits = std::to_string(hashFileName(path));
    const size_t folderLength = std::min<size_t>(3, digits.size());
    return digits.substr(0, folderLength) + "/" + digits.substr(folderLength) + ".qze";
}

uint32_t hashString(std::string_view text) {
    FileHash hash;
    for (const char character : text) hash.add(character);
    return hash.result();
}

uint32_t hashStringNoCase(std::string_view text) {
    FileHash hash;
    for (const char character : text) hash.add(lowerCase(character));
    return hash.result();
}

uint32_t hashBuffer(const void* bytes, int length) {
    return hashString({static_cast<const char*>(bytes), static_cast<size_t>(std::max(length, 0))});
}

}  // namespace engine
