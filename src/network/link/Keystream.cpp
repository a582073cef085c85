#include "network/link/Keystream.h"

#include <algorithm>
#include <bit>

namespace engine {

namespace {

constexpr uint32_t mix(uint32_t value, int high, int low) {
    constexpr uint32_t moduli[] = {65521, 65519, 65497, 65479};
    value |= 0x80000000;
    return value % moduli[high] * 65536 + value % moduli[low];
}

constexpr uint32_t stepped32Times(uint32_t value) {
    constexpr uint32_t taps = 0x3 | 0x2000 << 8 | 0x80u << 24;
    for (int step = 0; step < 32; ++step) value = value << 1 | (std::popcount(value & taps) & 1);
    return value;
}

/// The steps are linear: what they make of a word is the XOR of what they make of each of its bytes.
constexpr auto steppedBytes = [] {
    std::array<std::array<uint32_t, 256>, 4> table{};
    for (int place = 0; place < 4; ++place) {
        for (uint32_t byte = 0; byte < 256; ++byte) table[place][byte] = stepped32Times(byte << 8 * place);
    }
    return table;
}();

uint32_t nextWord(uint32_t word) {
    return steppedBytes[0][word & 255] ^ steppedBytes[1][word >> 8 & 255] ^ steppedBytes[2][word >> 16 & 255] ^
           steppedBytes[3][word >> 24];
}

}  // namespace

Keystream::Keystream(uint32_t seed, Direction direction) {
    uint32_t a = seed, b = seed;
    for (int twoPasses = 0; twoPasses < 5; ++twoPasses) {
        a = mix(mix(a, 0, 1), 3, 2);
        b = mix(mix(b, 2, 3), 1, 0);
    }
    const bool receives = direction == Direction::RECEIVE;
    _first = receives ? a : b;
    _second = (a / 2 + b / 2) % (receives ? 1021 : 1031);
    _register = _first ^ 0x5A3C96E1;
    refill();
    _position = _second;
}

uint32_t Keystream::unveilSeed(uint32_t value) {
    return __builtin_bswap32(value ^ 0x6B1D47C3);
}

void Keystream::refill() {
    uint32_t word = _register;
    if (_first != 0 && _second != 0) word = mix(mix(word, 0, 1) + _first, 2, 3) + _second;
    for (uint32_t& stored : _block) stored = word = nextWord(word);
    _register = word != 0 ? word : 0x2545F491;
    _position = 0;
}

void Keystream::ApplyKeystream(std::span<char> bytes) {
    static_assert(std::endian::native == std::endian::little);
    while (!bytes.empty()) {
        if (_position == sizeof(_block)) refill();
        const char* key = reinterpret_cast<const char*>(_block.data()) + _position;
        const size_t count = std::min(bytes.size(), sizeof(_block) - _position);
        for (size_t i = 0; i < count; ++i) bytes[i] ^= key[i];
        _position += count;
        bytes = bytes.subspan(count);
    }
}

}  // namespace engine
