#include "files/FolderIndex.h"

#include <dirent.h>
#include <limits.h>
#include <sys/stat.h>

#include <algorithm>

#include "files/lowerCase.h"
#include "files/withSlashes.h"

namespace engine {

static bool isBefore(const timespec& first, const timespec& second) {
    return first.tv_sec != second.tv_sec ? first.tv_sec < second.tv_sec : first.tv_nsec < second.tv_nsec;
}

std::string FolderIndex::find(const std::string& path) {
    if (path.empty() || path.size() >= PATH_MAX) return "";
    std::string slashed = withSlashes(path);
    if (slashed[0] != '/') return "";

    const std::lock_guard lock(_mutex);
    return findWithSlashes(std::move(slashed));
}

std::string FolderIndex::findWithSlashes(std::string path) {
    while (!path.empty() && path.back() == '/') path.pop_back();
    if (path.empty()) return "/";

    const size_t slash = path.rfind('/');
    const std::string name = path.substr(slash + 1);
    std::string folder = path.substr(0, slash + 1);
    const Listing* names = listing(folder);
    if (!names) {
        if (slash == 0) return "";
        folder = findWithSlashes(folder);
        names = folder.empty() ? nullptr : listing(folder);
        if (!names) return "";
        if (folder.back() != '/') folder += '/';
    }
    if (name == "." || name == "..") return folder + name;
    const auto found = names->names.find(lowerCase(name));
    return found == names->names.end() ? "" : folder + found->second;
}

const FolderIndex::Listing* FolderIndex::listing(const std::string& folder) {
    struct stat status;
    if (stat(folder.c_str(), &status) != 0 || !S_ISDIR(status.st_mode)) return nullptr;

    Listing& listing = _listings[folder];
    const bool unchanged = !isBefore(listing.changed, status.st_mtim) && !isBefore(status.st_mtim, listing.changed);
    if (listing.settled && unchanged) return &listing;

    timespec now;
    clock_gettime(CLOCK_REALTIME_COARSE, &now);
    listing.changed = status.st_mtim;
    listing.settled = isBefore(status.st_mtim, now);
    listing.names.clear();
    DIR* entries = opendir(folder.c_str());
    if (!entries) return &listing;
    while (const dirent* entry = readdir(entries)) {
        std::string& spelling = listing.names[lowerCase(entry->d_name)];
        // Of two names that differ in case alone the same one wins on every machine.
        if (spelling.empty() || entry->d_name < spelling) spelling = entry->d_name;
    }
    closedir(entries);
    return &listing;
}

}  // namespace engine
