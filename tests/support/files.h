#pragma once

#include <string>

/// Makes the folders on the way.
void writeFile(const std::string& path, const std::string& content);
/// Empty for a file that isn't there.
std::string readFile(const std::string& path);
