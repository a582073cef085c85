#include "base/base64.h"

#include <array>
#include <cstdio>
#include <cstdlib>

namespace engine {

static constexpr char alphabet[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
static constexpr uint8_t notInAlphabet = 64;

static constexpr std::array<uint8_t, 256> values = [] {
    std::array<uint8_t, 256> table{};
    table.fill(notInAlphabet);
    for (uint8_t i = 0; i < 64; ++i) table[static_cast<uint8_t>(alphabet[i])] = i;
    return table;
}();

int64_t base64Decode(const unsigned char* text, int64_t length, unsigned char** out) {
    auto* bytes = *out = static_cast<unsigned char*>(std::malloc(length / 4 * 3 + 4));
    if (!bytes) return 0;

    uint32_t group = 0;
    int pending = 0;
    int64_t i = 0;
    for (; i < length && text[i] != '='; ++i) {
        const uint8_t value = values[text[i]];
        if (value == notInAlphabet) continue;
        group = group << 6 | value;
        if (++pending < 4) continue;
        *bytes++ = static_cast<unsigned char>(group >> 16);
        *bytes++ = static_cast<unsigned char>(group >> 8);
        *bytes++ = static_cast<unsigned char>(group);
        pending = 0;
    }
    // A group that nothing ends, not even "=", is dropped.
    const bool ended = i < length;
    if (ended && pending == 1) {
        std::fputs("base64Decode: encoding incomplete: at least 2 bits missing", stderr);
        std::fputs("Base64Utils: error decoding", stdout);
        std::free(*out);
        *out = nullptr;
        return 0;
    }
    if (ended && pending >= 2) *bytes++ = static_cast<unsigned char>(group >> (pending == 2 ? 4 : 10));
    if (ended && pending == 3) *bytes++ = static_cast<unsigned char>(group >> 2);
    return bytes - *out;
}

Data base64Decoded(std::string_view text) {
    unsigned char* bytes = nullptr;
    const auto length = static_cast<int64_t>(text.size());
    const int64_t size = base64Decode(reinterpret_cast<const unsigned char*>(text.data()), length, &bytes);
    Data data;
    data.fastSet(bytes, size);
    return data;
}

int64_t base64Encode(const unsigned char* bytes, int64_t length, char** out) {
    char* text = *out = static_cast<char*>(std::malloc((length + 2) / 3 * 4 + 1));
    if (!text) return 0;
    for (int64_t i = 0; i < length; i += 3) {
        const int64_t left = length - i;
        const uint32_t group = bytes[i] << 16 | (left > 1 ? bytes[i + 1] << 8 : 0) | (left > 2 ? bytes[i + 2] : 0);
        *text++ = alphabet[group >> 18];
        *text++ = alphabet[group >> 12 & 63];
        *text++ = left > 1 ? alphabet[group >> 6 & 63] : '=';
        *text++ = left > 2 ? alphabet[group & 63] : '=';
    }
    *text = 0;
    return text - *out;
}

}  // namespace engine
