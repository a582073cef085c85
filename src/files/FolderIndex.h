#pragma once

#include <ctime>
#include <mutex>
#include <string>
#include <unordered_map>

namespace engine {

/// Finds files whose names are spelled in another case, or with backslashes, than on the disk.
///
/// A folder is listed once and again only when it has changed, so a look-up costs one or two queries to the system.
class FolderIndex {
public:
    /// The absolute path as the disk spells it; empty when nothing there fits.
    std::string find(const std::string& path);

private:
    struct Listing {
        timespec changed{};
        // A folder may change again within the clock tick of its last change; until the tick is over, it is listed
        // anew.
        bool settled = false;
        std::unordered_map<std::string, std::string> names;  // lower case to the disk's own spelling
    };

    std::string findWithSlashes(std::string path);
    const Listing* listing(const std::string& folder);

    std::mutex _mutex;
    std::unordered_map<std::string, Listing> _listings;
};

}  // namespace engine
