#pragma once

#include <ctime>
#include <string>

namespace engine {

/// A time of this place's clock, in the format of strftime.
std::string localTimeText(const char* format, std::time_t time = std::time(nullptr));

}  // namespace engine
