#pragma once

#include <array>

#include "math/Mat4.h"
#include "math/Vec4.h"

namespace engine {

/// What becomes of one region's colours: three rows of a matrix, which weigh red, green and blue into the new red,
/// green and blue, and a fourth triple that only models read.
using TColorEntry = std::array<float, 12>;
/// For the regions that a mask marks red, green and blue.
using TColorEntries = std::array<TColorEntry, 3>;

/// One entry for each region, in the form in which programs take them.
struct TColorTransform {
    explicit TColorTransform(const TColorEntries& entries = {});

    /// One for each channel of the result; a column for each region.
    Mat4 matrixR, matrixG, matrixB;
    /// The fourth triple of each region's entry.
    Vec4 red, green, blue;
};

}  // namespace engine
