#pragma once

#include <bit>
#include <cstdint>
#include <string_view>

namespace engine {

/// The state of the keyword hash, which takes a text four bytes at a time.
class KeywordHasher {
public:
    constexpr void mix(uint32_t word) {
        const uint32_t x = _a ^ word, y = _b ^ word;
        _a = foldOnce(uint64_t{x} * (((y + _salt) & 0xBDEB77DE) | 0x02040801));
        _b = foldTwice(uint64_t{y} * (((x + _salt) & 0x7D7EBBDE) | 0x00804021));
        _wheel = std::rotl(_wheel, 1);
        _salt = _wheel ^ 0x267B0B11;
    }
    constexpr uint32_t finish() {
        mix(0x9BE74448);
        mix(0x66F42C48);
        return _a ^ _b;
    }

private:
    // The high half of a product is added to the low one. Stored files rely on exactly these carries.
    static constexpr uint32_t foldOnce(uint64_t product) {
        const uint64_t high = product >> 32, sum = (product & 0xFFFFFFFF) + high + (high != 0);
        return static_cast<uint32_t>(sum + (sum >> 32 != 0));
    }
    static constexpr uint32_t foldTwice(uint64_t product) {
        const uint64_t sum = (product & 0xFFFFFFFF) + 2 * (product >> 32);
        return static_cast<uint32_t>(sum + 2 * (sum >> 32 & 1));
    }

    uint32_t _a = 0x37A8470E;
    uint32_t _b = 0x7758B42B;
    uint32_t _salt = 0xCF8E1940;
    uint32_t _wheel = 0xE9F51251;
};

constexpr uint32_t GetKeywordHash(std::string_view text) {
    KeywordHasher hasher;
    for (size_t start = 0; start < text.size(); start += 4) {
        uint32_t word = 0;
        for (size_t i = 0; i < 4 && start + i < text.size(); ++i) {
            word |= uint32_t{static_cast<uint8_t>(text[start + i])} << 8 * i;
        }
        hasher.mix(word);
    }
    return hasher.finish();
}

}  // namespace engine
