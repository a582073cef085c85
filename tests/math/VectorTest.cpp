#include <gtest/gtest.h>

#include <numbers>

#include "math/Vec2.h"
#include "math/Vec3.h"
#include "math/Vec4.h"

using namespace engine;

TEST(Vector, NormalizesOnlyWhatHasADirection) {
    EXPECT_EQ(Vec3(3, 0, 4).getNormalized(), Vec3(0.6f, 0, 0.8f));
    EXPECT_EQ(Vec2::ZERO.getNormalized(), Vec2::ZERO);
    EXPECT_EQ(Vec3D().getNormalized(), Vec3D());
    const Vec4 unit(0.5f, -0.5f, 0.5f, 0.5f);
    EXPECT_EQ(unit.getNormalized(), unit);
}

TEST(Vector, AnglesHaveASignOnlyWhereTheySay) {
    const float right = std::numbers::pi_v<float> / 2;
    EXPECT_FLOAT_EQ(Vec2(1, 0).getAngle({0, 2}), right);
    EXPECT_FLOAT_EQ(Vec2(1, 0).getAngle({0, -2}), -right);
    EXPECT_EQ(Vec2(1, 0).getAngle({1, 1e-8f}), 0);
    EXPECT_FLOAT_EQ(Vec2::angle({1, 0}, {0, -2}), right);
    EXPECT_FLOAT_EQ(Vec3::angle({1, 0, 0}, {-1, 0, 0}), 2 * right);
    EXPECT_NEAR(Vec3D::angle({1, 0, 0}, {1, 0, 0}), 0, 1e-30);
    EXPECT_FLOAT_EQ(Vec4::angle(Vec4::UNIT_X, Vec4::UNIT_Y), right);
}
