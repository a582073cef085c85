#pragma once

#include <string>

/// The content of a file of the project's sample, named from its folder.
std::string sampleFile(const std::string& name);
