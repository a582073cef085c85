#pragma once

#include <string>

namespace engine {

// Only the letters A to Z, whatever the player's language: names and hashes must not depend on it.

inline char lowerCase(char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 'a' - 'A') : letter;
}

inline std::string lowerCase(std::string text) {
    for (char& letter : text) letter = lowerCase(letter);
    return text;
}

}  // namespace engine
