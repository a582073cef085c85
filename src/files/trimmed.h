#pragma once

#include <string_view>

namespace engine {

/// Without the white space at both its ends.
inline std::string_view trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(blanks);
    return first == text.npos ? text.substr(text.size())
                              : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

}  // namespace engine
