#pragma once

#include <string>

namespace engine {

/// Brings the copy that the game runs from up to date: makes it when there is none, and replaces its scripts and drops
/// its resources when the bundle holds a newer version. Both folders end in "/".
void CheckVersionAndCopy(const std::string& source, const std::string& working);

// Version files hold lines of the form key, "=", value.

/// Empty when the file, the key or its value is missing.
std::string ReadIniValue(const std::string& path, const std::string& key);
/// Only into a file that exists.
bool WriteIniValue(const std::string& path, const std::string& key, const std::string& value);
/// Compares texts such as "1.2.10" number by number; a missing number is 0. False when either is empty.
bool IsVersionNewer(const std::string& version, const std::string& than);

}  // namespace engine
