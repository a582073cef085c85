#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace engine {

/// The next power of two, for texture sizes; the value itself if it is one.
int32_t ccNextPOT(int32_t value);

/// The text with every `from` become `to`.
std::string ReplaceChar(std::string text, char from, char to);
/// What follows the last slash or backslash; the whole path when there is neither.
std::string GetFileNamePart(const std::string& path);
/// Two upper-case digits for each byte.
std::string BytesToHex(std::string_view bytes);
/// The host of "scheme://host/path". `scheme` keeps its "://" and `path` its "/"; without a scheme all is empty, and
/// the path left alone.
std::string SplitUrl(const std::string& url, std::string& scheme, std::string& path);

namespace utils {

/// As C's own, but with a point in every language: that one expects a comma once a script has set a German locale.
double strtod(const char* text, const char** end = nullptr);
/// Fills in numbers from a list with commas, as far as both go, and tells how many there were.
size_t readNumbers(const char* text, std::span<float> numbers);
/// Reads a number with at most 7 decimals; more are cut, not rounded.
double atof(const char* text);
/// Seconds since 1970.
double gettime();

}  // namespace utils

}  // namespace engine
