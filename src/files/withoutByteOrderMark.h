#pragma once

#include <string_view>

namespace engine {

/// Some editors put such a mark before a UTF-8 text.
inline std::string_view withoutByteOrderMark(std::string_view text) {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    return text.starts_with(mark) ? text.substr(mark.size()) : text;
}

}  // namespace engine
