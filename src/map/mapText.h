#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// What stands between the tokens of the map's text files. A TAB belongs to its token.
inline constexpr std::string_view mapSeparators{"\0\n\r ", 4};

std::vector<std::string> splitMapText(std::string_view text);
/// The number at the token's start; 0 when there is none.
int mapNumber(const std::string& token);

}  // namespace engine
