#pragma once

#include <array>
#include <map>
#include <string>

#include "sprites/palettes/TColorTransform.h"

namespace engine {

/// The colours of one palette file: entries by name, for the red, the green and the blue region.
struct TColorVector {
    /// The key is three names with commas between them. A name that its group lacks leaves the region as it is.
    TColorEntries choose(const std::string& key) const;

    std::array<std::map<std::string, TColorEntry>, 3> groups;
};

}  // namespace engine
