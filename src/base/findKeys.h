#pragma once

#include <string>
#include <vector>

namespace engine {

/// Looks for keys one after another, with at most `distance` different characters between two of them, so that chat
/// filters find words that are written apart. Gives the character at which the last one begins, or -1; a negative
/// distance is no limit.
int findKeys(const std::string& text, const std::vector<std::string>& keys, int distance);

}  // namespace engine
