#pragma once

#include <algorithm>
#include <string>

#include "files/lowerCase.h"

namespace engine {

/// A word of a material file for a number of GL's.
struct GLWord {
    const char* word;
    unsigned value;
};

/// Whatever the case of the letters. A text that isn't among the words gives `otherwise`.
template <size_t count>
unsigned valueOf(std::string text, const GLWord (&words)[count], unsigned otherwise) {
    text = lowerCase(text);
    const auto found = std::ranges::find_if(words, [&](const GLWord& entry) { return text == lowerCase(entry.word); });
    return found == words + count ? otherwise : found->value;
}

}  // namespace engine
