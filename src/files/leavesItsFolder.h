#pragma once

#include <string>

namespace engine {

/// Would an archive's file of this name be unpacked outside the folder it belongs in?
inline bool leavesItsFolder(const std::string& name) {
    if (name.empty() || name.front() == '/' || name.find(':') != std::string::npos) return true;
    return ("/" + name + "/").find("/../") != std::string::npos;
}

}  // namespace engine
