#pragma once

#include <string>

namespace engine {

/// Unpacks a zip archive into a folder. Without `overwrite`, files that are there already stay. An archive that holds
/// links, or names that lead out of the folder, is refused as a whole. `message` says "success" or what went wrong. For
/// any thread.
bool unpackZip(const std::string& archive, const std::string& folder, bool overwrite, std::string& message);

}  // namespace engine
