#pragma once

#include <string>

namespace engine::extension {

struct SetFile {
    std::string text;
    bool isNew = true;
};

/// Its text is empty, with a log line, when there is nothing to read. The last few that were read are kept, since a
/// game makes many monsters of one kind.
SetFile readSetFile(const std::string& path);
void clearFileCache();

/// Marks a file as open while its parts are made, so that a set that contains itself is noticed.
class OpenSetFile {
public:
    explicit OpenSetFile(const std::string& path);
    ~OpenSetFile();
    OpenSetFile(const OpenSetFile&) = delete;
    OpenSetFile& operator=(const OpenSetFile&) = delete;

    /// Was it open already, under whatever name?
    bool isNestedInItself() const;
};

}  // namespace engine::extension
