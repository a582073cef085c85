#pragma once

#include <cstdint>

namespace engine {

/// The next power of two, for texture sizes; the value itself if it is one.
int32_t ccNextPOT(int32_t value);

namespace utils {

/// Reads a number with at most 7 decimals; more are cut, not rounded.
double atof(const char* text);
/// Seconds since 1970.
double gettime();

}  // namespace utils

}  // namespace engine
