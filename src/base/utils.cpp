#include "base/utils.h"

#include <locale.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <string>

#include "base/log.h"

namespace engine {

int32_t ccNextPOT(int32_t value) {
    int32_t bits = static_cast<int32_t>(static_cast<uint32_t>(value) - 1);
    for (const int shift : {1, 2, 4, 8, 16}) bits |= bits >> shift;
    return static_cast<int32_t>(static_cast<uint32_t>(bits) + 1);
}

std::string ReplaceChar(std::string text, char from, char to) {
    std::replace(text.begin(), text.end(), from, to);
    return text;
}

std::string GetFileNamePart(const std::string& path) {
    return path.substr(path.find_last_of("/\\") + 1);
}

std::string BytesToHex(std::string_view bytes) {
    std::string digits;
    digits.reserve(bytes.size() * 2);
    for (const char byte : bytes) {
        digits += "0123456789ABCDEF"[static_cast<uint8_t>(byte) >> 4];
        digits += "0123456789ABCDEF"[byte & 15];
    }
    return digits;
}

std::string SplitUrl(const std::string& url, std::string& scheme, std::string& path) {
    const size_t sign = url.find("://");
    scheme = url.substr(0, sign == url.npos ? 0 : sign + 3);
    if (scheme.empty()) return "";

    const size_t slash = url.find('/', scheme.size());
    if (slash == url.npos) log("Error:url do not contain param?:%s", url.c_str());
    path = slash == url.npos ? "" : url.substr(slash);
    return url.substr(scheme.size(), slash - scheme.size());
}

namespace utils {

double strtod(const char* text, const char** end) {
    static const locale_t language = newlocale(LC_ALL_MASK, "C", nullptr);
    char* rest = nullptr;
    const double number = strtod_l(text, &rest, language);
    if (end) *end = rest;
    return number;
}

size_t readNumbers(const char* text, std::span<float> numbers) {
    for (size_t count = 0; count < numbers.size(); ++count) {
        const char* end = nullptr;
        const double number = utils::strtod(text, &end);
        if (end == text) return count;
        numbers[count] = static_cast<float>(number);
        end += std::strspn(end, " ");
        if (*end != ',') return count + 1;
        text = end + 1;
    }
    return numbers.size();
}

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
    return utils::strtod(number.c_str());
}

double gettime() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return static_cast<double>(std::chrono::duration_cast<std::chrono::microseconds>(now).count()) / 1e6;
}

}  // namespace utils

}  // namespace engine
