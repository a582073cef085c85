#include <gtest/gtest.h>

#include <numbers>

#include "math/curves.h"

using namespace engine;

TEST(Curves, PassTheirMiddles) {
    EXPECT_EQ(bezierTo<Vec2>({0, 0}, {4, 8}, {8, 0}, 0.5f), Vec2(4, 4));
    EXPECT_EQ(bezierTo<Vec2>({0, 0}, {0, 8}, {8, 8}, {8, 0}, 0.5f), Vec2(4, 6));
    EXPECT_LT(circleTo({1, 1}, 0.5f, 2, 0, std::numbers::pi_v<float>).distance({1, 3}), 1e-5f);
}
