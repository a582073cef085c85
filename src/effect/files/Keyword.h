#pragma once

#include "effect/files/GetKeywordHash.h"

namespace engine {

/// A word that says what the values after it are. Only its hash counts.
struct Keyword {
    explicit consteval Keyword(std::string_view word) : word(word), hash(GetKeywordHash(word)) {}

    std::string_view word;
    uint32_t hash;
};

}  // namespace engine
