#pragma once

#include <cstdint>

// As `Picture` tells them.
inline constexpr uint32_t red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF, white = 0xFFFFFF, black = 0;
