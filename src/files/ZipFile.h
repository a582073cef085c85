#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

#include "base/Data.h"

namespace engine {

/// Reads members of a zip archive. They are indexed once, so each is found at once.
class ZipFile {
public:
    /// Lists only members whose names start with the prefix.
    explicit ZipFile(const std::string& path, const std::string& prefix = "");
    /// An archive in memory, which must live as long as the object; null when it is none.
    static std::unique_ptr<ZipFile> createWithBuffer(const void* bytes, size_t length);
    ~ZipFile();
    ZipFile(const ZipFile&) = delete;
    ZipFile& operator=(const ZipFile&) = delete;

    bool isOpen() const { return _archive; }
    bool setFilter(const std::string& prefix);
    bool fileExists(const std::string& name) const { return _members.count(name) > 0; }
    /// Does the member stand for a link to another file?
    bool isLink(const std::string& name) const;
    /// The caller frees the result; null when the member is missing or damaged.
    unsigned char* getFileData(const std::string& name, int64_t* size);

    /// Names in the archive's own order, without regard to the prefix; empty after the last.
    std::string getFirstFilename();
    std::string getNextFilename();
    /// How many names the archive says it has; a damaged one gives fewer.
    uint64_t getClaimedCount() const;

private:
    struct Member {
        uint64_t directoryPosition;
        uint64_t number;
        uint64_t size;
        bool isLink;
    };

    explicit ZipFile(void* archive);
    Data read(const Member& member);

    void* _archive = nullptr;  // minizip's handle
    std::unordered_map<std::string, Member> _members;
};

}  // namespace engine
