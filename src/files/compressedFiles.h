#pragma once

#include <cstdint>
#include <string>

/// The functions of base/ZipUtils.h for files, found by name.
namespace engine::ZipUtils {

bool isGZipFile(const std::string& name);
bool isCCZFile(const std::string& name);

// The length, -1 on failure; the caller frees the buffer.

/// Takes the path as it is; members of a joined gzip file follow each other.
int64_t inflateGZipFile(const std::string& path, unsigned char** out);
int64_t inflateCCZFile(const std::string& name, unsigned char** out);

}  // namespace engine::ZipUtils
