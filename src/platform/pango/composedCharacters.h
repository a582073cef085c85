#pragma once

#include <string>

// A composed character is what the caret steps over at once: a letter with its accents, a flag. Texts are UTF-8 and
// count as empty when ill-formed; lengths are UTF-16 units.

namespace engine {

/// How many of them begin within the first `unitLimit` units.
int composedCharacterCount(const std::string& text, int unitLimit);
/// The length of the first `characterLimit` of them.
int composedCharacterLength(const std::string& text, int characterLimit);

}  // namespace engine
