#pragma once

#include <string>
#include <string_view>

namespace engine {

/// New content for a file, which takes the old one's place when it is whole: whatever happens on the way, the old file
/// or the new one is there. For any thread, one at a time.
class FileReplacement {
public:
    explicit FileReplacement(std::string path, unsigned permissions = 0666);
    ~FileReplacement();
    FileReplacement(const FileReplacement&) = delete;
    FileReplacement& operator=(const FileReplacement&) = delete;

    /// False from the first failure on.
    bool ok() const { return _ok; }
    bool write(std::string_view content);
    /// Once, at the end. Without it the old file stays.
    bool finish();

private:
    const std::string _path;
    const std::string _fresh;
    int _file;
    bool _ok;
};

}  // namespace engine
