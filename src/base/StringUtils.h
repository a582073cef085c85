#pragma once

#include <cstdarg>
#include <string>

namespace engine::StringUtils {

/// Formats like printf. A text of more than 102399 characters is cut there.
std::string format(const char* format, ...) __attribute__((format(printf, 1, 2)));
std::string formatList(const char* format, va_list arguments) __attribute__((format(printf, 1, 0)));

}  // namespace engine::StringUtils
