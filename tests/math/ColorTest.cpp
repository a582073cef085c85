#include "math/Color.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Color, FloatsAreCutToBytes) {
    EXPECT_EQ(Color3B(Color4F(1, 0.999f, 0.5f, 1)), Color3B(255, 254, 127));
    EXPECT_EQ(Color4B(Color4F(1.5f, -0.5f, 0, 2)), Color4B(126, 129, 0, 254));
    EXPECT_EQ(Color4F(Color3B(255, 0, 128)), Color4F(1, 0, 128 / 255.0f, 1));
    EXPECT_EQ(Color3B(Color4F::GRAY), Color3B(165, 165, 165));
}

TEST(Color, ComparesInTheTypeOnTheLeft) {
    const Color4F half(0.5f, 0.5f, 0.5f, 1);
    EXPECT_TRUE(half == Color3B(127, 127, 127));
    EXPECT_FALSE(Color3B(127, 127, 127) == half);
    EXPECT_TRUE(Color4B(127, 127, 127, 255) == half);
    EXPECT_FALSE(half == Color4B(127, 127, 127, 255));

    EXPECT_TRUE(Color3B::WHITE == Color4B::WHITE);
    EXPECT_TRUE(Color3B::WHITE != Color4B(255, 255, 255, 254));
    EXPECT_TRUE(Color4F(1, 1, 1, 0.5f) != Color3B::WHITE);
}
