#pragma once

#include <cstdint>
#include <vector>

namespace engine {

/// How far a distance map reaches beyond its picture on each side, in pixels.
inline constexpr int distanceMapSpread = 3;

/// Turns a picture's coverage into distances from the edge of what it shows: 128 on the edge, 16 more for each pixel
/// further in. The map is wider and higher than the picture by twice the spread.
std::vector<uint8_t> buildDistanceMap(const std::vector<uint8_t>& coverage, int width, int height);

}  // namespace engine
