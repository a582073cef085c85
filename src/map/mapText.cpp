#include "map/mapText.h"

#include <cstdlib>

namespace engine {

std::vector<std::string> splitMapText(std::string_view text) {
    std::vector<std::string> tokens;
    for (size_t start = text.find_first_not_of(mapSeparators); start != text.npos;) {
        const size_t end = text.find_first_of(mapSeparators, start);
        tokens.emplace_back(text.substr(start, end - start));
        start = text.find_first_not_of(mapSeparators, end);
    }
    return tokens;
}

int mapNumber(const std::string& token) {
    return static_cast<int>(std::strtol(token.c_str(), nullptr, 10));
}

}  // namespace engine
