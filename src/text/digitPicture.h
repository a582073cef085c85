#pragma once

#include <span>

namespace engine {

/// The characters of the statistics display from "." on, in cells of 12 x 32 pixels, as a PNG file. The others are left
/// empty.
extern const std::span<const unsigned char> digitPicture;

}  // namespace engine
