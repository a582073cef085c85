#include "support/damage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <random>

void damage(const std::string& intact, const std::function<bool(const std::string& bytes)>& read) {
    const char* askedRounds = std::getenv("DAMAGE_ROUNDS");
    const int rounds = askedRounds ? std::atoi(askedRounds) : 500;
    std::mt19937 random(1);
    EXPECT_TRUE(read(intact));
    for (size_t i = 0; i < 300; ++i) read(intact.substr(0, intact.size() * i / 300));
    for (int i = 0; i < rounds; ++i) {
        std::string bytes = intact;
        for (unsigned changes = random() % 4 + 1; changes; --changes) {
            // Sizes and offsets lie at the ends.
            const size_t range = random() % 2 ? bytes.size() : std::min<size_t>(bytes.size(), 48);
            const size_t place = random() % 2 ? random() % range : bytes.size() - 1 - random() % range;
            bytes[place] = static_cast<char>(random() % 4 ? random() : 0xFF);
        }
        read(bytes);
    }
}
