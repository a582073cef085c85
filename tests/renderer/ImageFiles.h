#pragma once

#include <cstddef>
#include <string>
#include <vector>

/// The same picture as every kind of file: 8 × 8 pixels in four squares, red and green above blue and white.
struct ImageFile {
    std::string name;
    std::string bytes;
    /// So many bytes at the end may be missing.
    size_t dispensable = 0;
};
std::vector<ImageFile> makeImageFiles();
