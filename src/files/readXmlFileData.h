#pragma once

#include <string>
#include <vector>

namespace engine {

/// Reads a whole file for parseXml: its bytes and a zero at the end. The path is taken as it is given. Any thread.
std::vector<char> readXmlFileData(const std::string& path);

}  // namespace engine
