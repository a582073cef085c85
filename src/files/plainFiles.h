#pragma once

#include <optional>
#include <string>
#include <vector>

namespace engine {

// Files on the disk by their path, past search paths and archives. Nothing for what can't be read, a folder for one.

std::optional<std::string> readPlainFile(const std::string& path);
/// Without what Windows editors add: carriage returns, and the byte order mark at the start.
std::optional<std::vector<std::string>> readLines(const std::string& path);

}  // namespace engine
