#include "math/Quaternion.h"

#include <gtest/gtest.h>

#include <numbers>

#include "math/Vec3.h"

using namespace engine;

namespace {

void expectNear(const Quaternion& actual, const Quaternion& expected, float tolerance = 1e-6f) {
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
    EXPECT_NEAR(actual.z, expected.z, tolerance);
    EXPECT_NEAR(actual.w, expected.w, tolerance);
}

Quaternion slerp(const Quaternion& q1, const Quaternion& q2, float t) {
    Quaternion result;
    Quaternion::slerp(q1, q2, t, &result);
    return result;
}

const Vec3 zAxis(0, 0, 1);

}  // namespace

TEST(Quaternion, NormalizesAndInvertsOnlyWhatIsLongEnough) {
    EXPECT_EQ(Quaternion(0, 0, 0, 2).getNormalized(), Quaternion::identity());
    EXPECT_EQ(Quaternion(0, 0, 0, 5e-7f).getNormalized(), Quaternion(0, 0, 0, 5e-7f));
    EXPECT_EQ(Quaternion(0, 0, 0, 2).getInversed(), Quaternion(0, 0, 0, 0.5f));
    Quaternion tiny(1e-4f, 0, 0, 0);
    EXPECT_FALSE(tiny.inverse());
    EXPECT_EQ(tiny, Quaternion(1e-4f, 0, 0, 0));
}

TEST(Quaternion, ProductTurnsByTheRightFactorFirst) {
    const Quaternion aboutX({1, 0, 0}, 0.4f), aboutZ(zAxis, 0.9f);
    Quaternion product = aboutZ;
    Quaternion::multiply(aboutX, product, &product);
    const float s1 = std::sin(0.2f), c1 = std::cos(0.2f), s2 = std::sin(0.45f), c2 = std::cos(0.45f);
    expectNear(product, {s1 * c2, -s1 * s2, c1 * s2, c1 * c2});
    product.multiply(aboutZ.getInversed());
    expectNear(product, aboutX);
}

TEST(Quaternion, GivesBackAxisAndAngle) {
    Vec3 axis;
    EXPECT_NEAR(Quaternion({0, 0, 5}, 1.2f).toAxisAngle(&axis), 1.2f, 1e-6f);
    EXPECT_LT(axis.distance(zAxis), 1e-6f);
    EXPECT_EQ(Quaternion().toAxisAngle(&axis), 0);
    EXPECT_EQ(axis, Vec3::ZERO);
}

TEST(Quaternion, SlerpFollowsTheShorterArc) {
    const Quaternion from(zAxis, 0.6f), to(zAxis, 1.8f);
    EXPECT_EQ(slerp(from, to, 0), from);
    EXPECT_EQ(slerp(from, to, 1), to);
    for (const float t : {0.25f, 0.5f, 0.9f}) {
        const Quaternion expected(zAxis, 0.6f + 1.2f * t);
        expectNear(slerp(from, to, t), expected, 2e-6f);
        expectNear(slerp(from, {-to.x, -to.y, -to.z, -to.w}, t), {-expected.x, -expected.y, -expected.z, -expected.w},
                   2e-6f);
    }
    Quaternion straight;
    Quaternion::lerp(from, {-from.x, -from.y, -from.z, -from.w}, 0.5f, &straight);
    EXPECT_TRUE(straight.isZero());
}

TEST(Quaternion, SquadPassesThroughItsEnds) {
    const Quaternion from(zAxis, 0.6f), to(zAxis, 1.8f), control1(zAxis, 0.9f), control2(zAxis, 1.5f);
    Quaternion result;
    Quaternion::squad(from, to, control1, control2, 0, &result);
    expectNear(result, from);
    Quaternion::squad(from, to, control1, control2, 1, &result);
    expectNear(result, to);
    Quaternion::squad(from, to, control1, control2, 0.25f, &result);
    // 0.9 along the way, 1.05 between the controls, mixed by 2 * 0.25 * 0.75.
    expectNear(result, {zAxis, 0.9f + 0.375f * 0.15f}, 5e-6f);
    Quaternion::squad({}, {}, {}, {}, 0.5f, &result);
    EXPECT_TRUE(result.isIdentity());
}
