#include "base/localTime.h"

namespace engine {

std::string localTimeText(const char* format, std::time_t time) {
    std::tm local{};
    localtime_r(&time, &local);
    char text[64];
    return {text, std::strftime(text, sizeof text, format, &local)};
}

}  // namespace engine
