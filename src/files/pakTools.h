#pragma once

#include <string>
#include <vector>

namespace engine {

// Work on whole "PACK" archives. Each tool says in one log line how it went, and leaves its target as it was when it
// fails.

/// Adds the elements of one archive to another.
bool PackCombin(const std::string& target, const std::string& source);
/// A new archive of all files below a folder.
bool packFolder(const std::string& target, const std::string& folder);
/// Writes all elements whose names are known below a folder.
bool unpackAll(const std::string& archive, const std::string& folder);
/// A new archive of what is new or changed. Of the same element in several archives the first counts.
bool packPatch(const std::string& target, const std::vector<std::string>& oldArchives,
               const std::vector<std::string>& newArchives);

}  // namespace engine
