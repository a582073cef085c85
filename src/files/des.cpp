#include "files/des.h"

#include <bit>
#include <cstddef>
#include <utility>

namespace engine {

// The standard counts bits from 1, from the left. Its tables say where each bit of a result comes from.

static constexpr uint8_t initialOrder[] = {58, 50, 42, 34, 26, 18, 10, 2, 60, 52, 44, 36, 28, 20, 12, 4,
                                           62, 54, 46, 38, 30, 22, 14, 6, 64, 56, 48, 40, 32, 24, 16, 8,
                                           57, 49, 41, 33, 25, 17, 9,  1, 59, 51, 43, 35, 27, 19, 11, 3,
                                           61, 53, 45, 37, 29, 21, 13, 5, 63, 55, 47, 39, 31, 23, 15, 7};
static constexpr uint8_t finalOrder[] = {40, 8, 48, 16, 56, 24, 64, 32, 39, 7, 47, 15, 55, 23, 63, 31,
                                         38, 6, 46, 14, 54, 22, 62, 30, 37, 5, 45, 13, 53, 21, 61, 29,
                                         36, 4, 44, 12, 52, 20, 60, 28, 35, 3, 43, 11, 51, 19, 59, 27,
                                         34, 2, 42, 10, 50, 18, 58, 26, 33, 1, 41, 9,  49, 17, 57, 25};
static constexpr uint8_t roundOrder[] = {16, 7, 20, 21, 29, 12, 28, 17, 1,  15, 23, 26, 5,  18, 31, 10,
                                         2,  8, 24, 14, 32, 27, 3,  9,  19, 13, 30, 6,  22, 11, 4,  25};
static constexpr uint8_t keyOrder[] = {57, 49, 41, 33, 25, 17, 9,  1,  58, 50, 42, 34, 26, 18, 10, 2,  59, 51, 43,
                                       35, 27, 19, 11, 3,  60, 52, 44, 36, 63, 55, 47, 39, 31, 23, 15, 7,  62, 54,
                                       46, 38, 30, 22, 14, 6,  61, 53, 45, 37, 29, 21, 13, 5,  28, 20, 12, 4};
static constexpr uint8_t roundKeyOrder[] = {14, 17, 11, 24, 1,  5,  3,  28, 15, 6,  21, 10, 23, 19, 12, 4,
                                            26, 8,  16, 7,  27, 20, 13, 2,  41, 52, 31, 37, 47, 55, 30, 40,
                                            51, 45, 33, 48, 44, 49, 39, 56, 34, 53, 46, 42, 50, 36, 29, 32};
static constexpr uint8_t keyShifts[] = {1, 1, 2, 2, 2, 2, 2, 2, 1, 2, 2, 2, 2, 2, 2, 1};
static constexpr uint8_t substitutions[8][64] = {
    {14, 4,  13, 1, 2,  15, 11, 8, 3, 10, 6, 12, 5,  9,  0,  7,  0,  15, 7,  4,  14, 2,
     13, 1,  10, 6, 12, 11, 9,  5, 3, 8,  4, 1,  14, 8,  13, 6,  2,  11, 15, 12, 9,  7,
     3,  10, 5,  0, 15, 12, 8,  2, 4, 9,  1, 7,  5,  11, 3,  14, 10, 0,  6,  13},
    {15, 1,  8, 14, 6,  11, 3,  4, 9, 7, 2,  13, 12, 0, 5, 10, 3,  13, 4,  7, 15, 2,  8, 14, 12, 0, 1, 10, 6, 9, 11, 5,
     0,  14, 7, 11, 10, 4,  13, 1, 5, 8, 12, 6,  9,  3, 2, 15, 13, 8,  10, 1, 3,  15, 4, 2,  11, 6, 7, 12, 0, 5, 14, 9},
    {10, 0,  9,  14, 6, 3,  15, 5,  1,  13, 12, 7, 11, 4,  2,  8,  13, 7, 0,  9, 3, 4,
     6,  10, 2,  8,  5, 14, 12, 11, 15, 1,  13, 6, 4,  9,  8,  15, 3,  0, 11, 1, 2, 12,
     5,  10, 14, 7,  1, 10, 13, 0,  6,  9,  8,  7, 4,  15, 14, 3,  11, 5, 2,  12},
    {7, 13, 14, 3, 0, 6,  9, 10, 1,  2, 8,  5, 11, 12, 4,  15, 13, 8,  11, 5, 6, 15,
     0, 3,  4,  7, 2, 12, 1, 10, 14, 9, 10, 6, 9,  0,  12, 11, 7,  13, 15, 1, 3, 14,
     5, 2,  8,  4, 3, 15, 0, 6,  10, 1, 13, 8, 9,  4,  5,  11, 12, 7,  2,  14},
    {2,  12, 4, 1,  7,  10, 11, 6, 8, 5,  3, 15, 13, 0,  14, 9,  14, 11, 2,  12, 4,  7,
     13, 1,  5, 0,  15, 10, 3,  9, 8, 6,  4, 2,  1,  11, 10, 13, 7,  8,  15, 9,  12, 5,
     6,  3,  0, 14, 11, 8,  12, 7, 1, 14, 2, 13, 6,  15, 0,  9,  10, 4,  5,  3},
    {12, 1,  10, 15, 9,  2,  6, 8,  0, 13, 3,  4,  14, 7,  5, 11, 10, 15, 4, 2, 7, 12,
     9,  5,  6,  1,  13, 14, 0, 11, 3, 8,  9,  14, 15, 5,  2, 8,  12, 3,  7, 0, 4, 10,
     1,  13, 11, 6,  4,  3,  2, 12, 9, 5,  15, 10, 11, 14, 1, 7,  6,  0,  8, 13},
    {4, 11, 2,  14, 15, 0, 8, 13, 3,  12, 9, 7, 5, 10, 6, 1, 13, 0,  11, 7, 4, 9, 1,  10, 14, 3, 5, 12, 2,  15, 8, 6,
     1, 4,  11, 13, 12, 3, 7, 14, 10, 15, 6, 8, 0, 5,  9, 2, 6,  11, 13, 8, 1, 4, 10, 7,  9,  5, 0, 15, 14, 2,  3, 12},
    {13, 2, 8, 4, 6,  15, 11, 1, 10, 9,  3,  14, 5, 0, 12, 7, 1, 15, 13, 8, 10, 3, 7,  4,  12, 5, 6, 11, 0, 14, 9, 2, 7,
     11, 4, 1, 9, 12, 14, 2,  0, 6,  10, 13, 15, 3, 5, 8,  2, 1, 14, 7,  4, 10, 8, 13, 15, 12, 9, 0, 3,  5, 6,  11}};

template <size_t N>
static constexpr uint64_t reorder(uint64_t value, int width, const uint8_t (&order)[N]) {
    uint64_t result = 0;
    for (const uint8_t from : order) result = result << 1 | (value >> (width - from) & 1);
    return result;
}

/// Substitution and the order of its result in one look-up, by group and six bits.
static constexpr auto substituted = [] {
    std::array<std::array<uint32_t, 64>, 8> table{};
    for (int group = 0; group < 8; ++group) {
        for (unsigned bits = 0; bits < 64; ++bits) {
            const unsigned row = (bits >> 4 & 2) | (bits & 1);
            const uint32_t digit = substitutions[group][row * 16 + (bits >> 1 & 15)];
            table[group][bits] = static_cast<uint32_t>(reorder(digit << (28 - 4 * group), 32, roundOrder));
        }
    }
    return table;
}();

DesKey::DesKey(const uint8_t* bytes) {
    uint64_t key = 0;
    for (int i = 0; i < 8; ++i) key = key << 8 | bytes[i];
    constexpr uint32_t halfMask = (1u << 28) - 1;
    const uint64_t ordered = reorder(key, 64, keyOrder);
    uint32_t left = static_cast<uint32_t>(ordered >> 28), right = static_cast<uint32_t>(ordered) & halfMask;
    for (size_t round = 0; round < _rounds.size(); ++round) {
        const int shift = keyShifts[round];
        left = (left << shift | left >> (28 - shift)) & halfMask;
        right = (right << shift | right >> (28 - shift)) & halfMask;
        const uint64_t roundKey = reorder(uint64_t{left} << 28 | right, 56, roundKeyOrder);
        for (int group = 0; group < 8; ++group) _rounds[round][group] = roundKey >> (42 - 6 * group) & 63;
    }
}

uint64_t DesKey::run(uint64_t block, bool backwards) const {
    const uint64_t ordered = reorder(block, 64, initialOrder);
    uint32_t left = static_cast<uint32_t>(ordered >> 32), right = static_cast<uint32_t>(ordered);
    for (size_t round = 0; round < _rounds.size(); ++round) {
        const auto& key = _rounds[backwards ? _rounds.size() - 1 - round : round];
        uint32_t mixed = 0;
        // Each group takes four bits of the right half and a neighbour on either side.
        for (int group = 0; group < 8; ++group) {
            mixed |= substituted[group][(std::rotl(right, 4 * group - 1) >> 26) ^ key[group]];
        }
        left ^= mixed;
        std::swap(left, right);
    }
    return reorder(uint64_t{right} << 32 | left, 64, finalOrder);
}

}  // namespace engine
