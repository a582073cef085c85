#pragma once

#include <optional>
#include <string>
#include <vector>

#include "animation/reading/AnimText.h"
#include "math/Rect.h"

namespace engine::extension {

/// What stands in a set's file before its first block.
struct SetHeader {
    std::string name;
    // These are only for scripts to ask.
    Rect valuableRect;
    Vec2 keyPoint;
    int row = 0;
    int column = 0;

    std::optional<Size> clipSize;
    std::vector<std::string> stateNames;

    /// Nothing, with a log line that names the path, for another version or a header that is too short.
    static std::optional<SetHeader> read(AnimText& text, const std::string& path);
};

}  // namespace engine::extension
