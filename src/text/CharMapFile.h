#pragma once

#include <string>

namespace engine {

/// What a property list says of a character map: its picture, the size of a cell in pixels, and the first character.
struct CharMapFile {
    explicit CharMapFile(const std::string& plist);

    std::string imageFile;
    int itemWidth;
    int itemHeight;
    int startChar;
};

}  // namespace engine
