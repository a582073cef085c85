#pragma once

#include <cstdint>
#include <string_view>

#include "base/Data.h"

namespace engine {

// The standard alphabet, padded with "=". The caller frees the output buffer; on failure it is null and the length 0.

/// Characters outside the alphabet, such as line breaks, are skipped.
int64_t base64Decode(const unsigned char* text, int64_t length, unsigned char** out);
Data base64Decoded(std::string_view text);
/// One line; a zero byte that isn't counted follows the text.
int64_t base64Encode(const unsigned char* bytes, int64_t length, char** out);

}  // namespace engine
