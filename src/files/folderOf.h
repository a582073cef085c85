#pragma once

#include <string>

namespace engine {

/// With its "/"; empty for a bare name.
inline std::string folderOf(const std::string& path) {
    return path.substr(0, path.rfind('/') + 1);
}

}  // namespace engine
