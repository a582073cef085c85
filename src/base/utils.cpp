#include "base/utils.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <string>

namespace engine {

int32_t ccNextPOT(int32_t value) {
    int32_t bits = static_cast<int32_t>(static_cast<uint32_t>(value) - 1);
    for (const int shift : {1, 2, 4, 8, 16}) bits |= bits >> shift;
    return static_cast<int32_t>(static_cast<uint32_t>(bits) + 1);
}

namespace utils {

double atof(const char* text) {
    if (!text) return 0;
    constexpr size_t longestNumber = 255, decimals = 7;
    std::string number(text, strnlen(text, longestNumber));

    const size_t point = number.find('.');
    if (point != number.npos) {
        // What follows the decimals stays: it may be an exponent.
        const size_t end = std::min(number.find_first_not_of("0123456789", point + 1), number.size());
        const size_t cut = std::min(point + 1 + decimals, end);
        number.erase(cut, end - cut);
    }
    return std::atof(number.c_str());
}

double gettime() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return static_cast<double>(std::chrono::duration_cast<std::chrono::microseconds>(now).count()) / 1e6;
}

}  // namespace utils

}  // namespace engine
