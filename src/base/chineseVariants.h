#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

/// Traditional and simplified Chinese characters, in GBK or UTF-8, by a dictionary that the scripts fill.
namespace engine {

enum VariantOption { LowerCase = 1, UpperCase = 2, FullWidthToAscii = 4, Simplify = 8 };

void simplifiedToTraditional(std::string& text, bool isUtf8);
/// In GBK, returns the position of the first character outside GB2312 that the dictionary has no simplified form for,
/// else -1. The options are for GBK alone.
int traditionalToSimplified(std::string& text, int options, bool isUtf8);

/// Two GBK codes, or two UTF-8 characters of three bytes packed with the first byte lowest. False for a code that GBK
/// can't hold.
bool addTradToSimplPair(uint32_t traditional, uint32_t simplified, bool isUtf8);

/// The options applied to UTF-8 text, with the built-in simplified forms in place of the dictionary. Returns the
/// length.
size_t normalizeChineseUTF8(std::string& text, int options);

}  // namespace engine
