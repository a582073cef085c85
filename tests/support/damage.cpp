#include "support/damage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <random>

static size_t anyPlace(const std::string& bytes, std::mt19937& random) {
    // Sizes and offsets lie at the ends.
    const size_t range = random() % 2 ? bytes.size() : std::min<size_t>(bytes.size(), 48);
    return random() % 2 ? random() % range : bytes.size() - 1 - random() % range;
}

static void changeByte(std::string& bytes, std::mt19937& random) {
    const size_t place = anyPlace(bytes, random);
    bytes[place] = static_cast<char>(random() % 4 ? random() : 0xFF);
}

/// The ends of the whole numbers, and as floats: no number, infinity, the largest. In either order of bytes.
static void changeWord(std::string& bytes, std::mt19937& random) {
    static constexpr uint32_t extremes[] = {0, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 0x7F800000, 0x7F7FFFFF, 0x10000};
    uint32_t word = extremes[random() % std::size(extremes)];
    if (random() % 2) word = __builtin_bswap32(word);
    const size_t place = anyPlace(bytes, random);
    std::memcpy(&bytes[place], &word, std::min(sizeof word, bytes.size() - place));
}

static void changeWrittenNumber(std::string& bytes, std::mt19937& random) {
    static constexpr const char* extremes[] = {"0",           "-1",          "65536",      "2147483647",
                                               "-2147483648", "99999999999", "4294967295", "3e38",
                                               "-3e38",       "1e-38",       "nan",        "inf"};
    constexpr char digits[] = "0123456789.-";
    const size_t digit = bytes.find_first_of(digits, random() % bytes.size());
    if (digit == bytes.npos) return changeByte(bytes, random);
    const size_t start = bytes.find_last_not_of(digits, digit) + 1;
    bytes.replace(start, bytes.find_first_not_of(digits, digit) - start, extremes[random() % std::size(extremes)]);
}

static void copyPiece(std::string& bytes, std::mt19937& random) {
    const size_t start = random() % bytes.size();
    const std::string piece = bytes.substr(start, random() % 64);
    bytes.insert(random() % bytes.size(), piece);
}

void damage(const std::string& intact, const std::function<bool(const std::string& bytes)>& read) {
    static constexpr decltype(&changeByte) kinds[] = {changeByte, changeWrittenNumber, changeWord,
                                                      changeByte, changeWrittenNumber, copyPiece};
    const char* askedRounds = std::getenv("DAMAGE_ROUNDS");
    const int rounds = askedRounds ? std::atoi(askedRounds) : 500;
    std::mt19937 random(1);
    EXPECT_TRUE(read(intact));
    for (size_t i = 0; i < 300; ++i) read(intact.substr(0, intact.size() * i / 300));
    for (int i = 0; i < rounds; ++i) {
        std::string bytes = intact;
        for (unsigned changes = random() % 4 + 1; changes; --changes) kinds[i % std::size(kinds)](bytes, random);
        read(bytes);
    }
}
