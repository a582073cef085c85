#pragma once

#include <algorithm>
#include <string>

namespace engine {

/// Scripts and files from Windows part folders with backslashes.
inline std::string withSlashes(std::string path) {
    std::ranges::replace(path, '\\', '/');
    return path;
}

}  // namespace engine
