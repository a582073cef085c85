#include "base/StringUtils.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace engine::StringUtils {

std::string format(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    const std::string text = formatList(format, arguments);
    va_end(arguments);
    return text;
}

std::string formatList(const char* format, va_list arguments) {
    constexpr size_t longest = 102399;
    va_list again;
    va_copy(again, arguments);
    char shortText[256];
    const int length = vsnprintf(shortText, sizeof shortText, format, arguments);

    std::string text;
    if (length > 0 && static_cast<size_t>(length) < sizeof shortText) {
        text.assign(shortText, length);
    } else if (length > 0) {
        text.resize(std::min<size_t>(length, longest));
        vsnprintf(text.data(), text.size() + 1, format, again);
    }
    va_end(again);
    return text;
}

}  // namespace engine::StringUtils
