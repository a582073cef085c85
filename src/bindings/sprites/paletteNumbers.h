#pragma once

#include <optional>
#include <vector>

#include "sprites/palettes/TColorTransform.h"

namespace engine {

/// Scripts give the entries of the three regions as one row of whole numbers, of which `one` stands for 1. Nothing for
/// a row of another length.
inline std::optional<TColorEntries> toPaletteEntries(const std::vector<int>& numbers, double one) {
    TColorEntries entries;
    if (numbers.size() != entries.size() * entries[0].size()) return std::nullopt;
    auto number = numbers.begin();
    for (TColorEntry& entry : entries) {
        for (float& value : entry) value = static_cast<float>(*number++ / one);
    }
    return entries;
}

}  // namespace engine
