#pragma once

#include <optional>
#include <string>
#include <vector>

#include "math/Vec4.h"
#include "sprites/palettes/TColorVector.h"

namespace engine {

/// What a "tcolor" file says: colours, and the masks of the pictures that take them.
struct PaletteFile {
    struct Mask {
        std::string name;
        std::string texture;
        Vec4 subRectangle;
    };

    /// Nothing, and a log line, for a file that can't be read. Any thread.
    static std::optional<PaletteFile> read(const std::string& fullPath);

    TColorVector colors;
    std::vector<Mask> masks;
};

}  // namespace engine
