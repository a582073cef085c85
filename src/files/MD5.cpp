#include "files/MD5.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace engine {

/// The whole parts of 2^32 * |sin(i + 1)|.
static const std::array<uint32_t, 64> constants = [] {
    std::array<uint32_t, 64> table{};
    for (int i = 0; i < 64; ++i)
        table[i] = static_cast<uint32_t>(std::floor(4294967296.0 * std::fabs(std::sin(i + 1.0))));
    return table;
}();

void MD5::addBlock(const uint8_t* block) {
    static constexpr int rotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    uint32_t words[16];
    std::memcpy(words, block, sizeof words);
    auto [a, b, c, d] = _state;
    for (int i = 0; i < 64; ++i) {
        uint32_t mixed;
        int word;
        switch (i / 16) {
            case 0:
                mixed = (b & c) | (~b & d);
                word = i;
                break;
            case 1:
                mixed = (d & b) | (~d & c);
                word = (5 * i + 1) % 16;
                break;
            case 2:
                mixed = b ^ c ^ d;
                word = (3 * i + 5) % 16;
                break;
            default:
                mixed = c ^ (b | ~d);
                word = 7 * i % 16;
                break;
        }
        const uint32_t sum = a + mixed + constants[i] + words[word];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, rotations[i / 16][i % 4]);
    }
    _state = {_state[0] + a, _state[1] + b, _state[2] + c, _state[3] + d};
}

void MD5::update(const void* bytes, size_t length) {
    const auto* from = static_cast<const uint8_t*>(bytes);
    size_t filled = _length % 64;
    _length += length;
    while (length > 0) {
        const size_t count = std::min(length, 64 - filled);
        std::memcpy(&_block[filled], from, count);
        from += count;
        length -= count;
        filled += count;
        if (filled < 64) return;
        addBlock(_block.data());
        filled = 0;
    }
}

void MD5::update(std::istream& stream) {
    char buffer[4096];
    while (stream) {
        stream.read(buffer, sizeof buffer);
        update(buffer, static_cast<size_t>(stream.gcount()));
    }
}

MD5::Digest MD5::digest() const {
    static constexpr uint8_t padding[64] = {0x80};
    MD5 whole = *this;
    const uint64_t bits = _length * 8;
    whole.update(padding, 1 + (119 - _length % 64) % 64);
    whole.update(&bits, sizeof bits);
    return std::bit_cast<Digest>(whole._state);
}

std::string MD5::toString() const {
    static constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (const uint8_t byte : digest()) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

}  // namespace engine
