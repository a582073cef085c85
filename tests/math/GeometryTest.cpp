#include <gtest/gtest.h>

#include <numbers>

#include "math/AffineTransform.h"
#include "math/Mat4.h"
#include "math/geometryStrings.h"

using namespace engine;

namespace {

void expectRect(const Rect& actual, const Rect& expected) {
    EXPECT_TRUE(actual.equals(expected)) << actual.origin.x << ' ' << actual.origin.y << ' ' << actual.size.width << ' '
                                         << actual.size.height;
}

const Rect ten(0, 0, 10, 10);

}  // namespace

TEST(Rect, TouchesAndOverlaps) {
    EXPECT_TRUE(ten.intersectsRect({10.00005f, 0, 5, 5}));
    EXPECT_FALSE(ten.intersectsRect({10.001f, 0, 5, 5}));
    expectRect(ten.intersection({10, 0, 5, 5}), Rect::ZERO);
    expectRect(ten.intersection({5, 6, 10, 10}), {5, 6, 5, 4});
    EXPECT_TRUE(ten.containsPoint({10, 10}));
    EXPECT_FALSE(ten.containsPoint({10.001f, 5}));

    EXPECT_FALSE(ten.intersectsCircle({11, 11}, 1));
    EXPECT_TRUE(ten.intersectsCircle({10.5f, 10.5f}, 1));
    EXPECT_TRUE(ten.intersectsCircle({5, -1}, 1));
    EXPECT_FALSE(ten.intersectsCircle({5, -1.1f}, 1));
}

TEST(Rect, GrowsToHoldAnother) {
    expectRect(Rect(0, 0, -2, -2).unionWithRect({1, 1, 1, 1}), {-2, -2, 4, 4});
    Rect rect(1, 1, 2, 2);
    rect.merge({-1, 2, 1, 5});
    expectRect(rect, {-1, 1, 4, 6});
}

TEST(AffineTransform, FirstFactorActsFirst) {
    const AffineTransform move = AffineTransformTranslate(AffineTransformMakeIdentity(), 5, 0);
    const AffineTransform turn = AffineTransformRotate(AffineTransformMakeIdentity(), std::numbers::pi_v<float> / 2);
    EXPECT_LT(PointApplyAffineTransform({0, 0}, AffineTransformConcat(move, turn)).distance({0, 5}), 1e-5f);

    Mat4 move4, turn4;
    Mat4::createTranslation(5, 0, 0, &move4);
    Mat4::createRotationZ(std::numbers::pi_v<float> / 2, &turn4);
    EXPECT_EQ(PointApplyTransform({0, 0}, TransformConcat(move4, turn4)), Vec2(5, 0));
}

TEST(AffineTransform, IsUndoneByItsInverse) {
    EXPECT_EQ(AffineTransformInvert({2, 0, 0, 2, 4, 6}), AffineTransformMake(0.5f, 0, 0, 0.5f, -2, -3));
    AffineTransform t = AffineTransformRotate({1, 2, -3, 4, 5, 6}, 0.3f);
    AffineTransformScaleTo(t, t, 2, 0.5f);
    const Vec2 point(7, -8);
    const Vec2 back = PointApplyAffineTransform(PointApplyAffineTransform(point, t), AffineTransformInvert(t));
    EXPECT_LT(back.distance(point), 1e-4f);
}

TEST(AffineTransform, RectBecomesTheBoundsOfItsCorners) {
    // A quarter turn to the left, then 3 to the right.
    const AffineTransform turn = {0, 1, -1, 0, 3, 0};
    expectRect(RectApplyAffineTransform({1, 2, 3, 4}, turn), {-3, 1, 4, 3});
    const Mat4 turn4(0, -1, 0, 3, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
    expectRect(RectApplyTransform({1, 2, 3, 4}, turn4), {-3, 1, 4, 3});
    const Size size = SizeApplyAffineTransform({1, 2}, turn);
    EXPECT_TRUE(size.equals({-2, 1}));
}

TEST(GeometryStrings, ReadOnlyTheirOwnForm) {
    EXPECT_EQ(PointFromString("{3,4}"), Vec2(3, 4));
    EXPECT_EQ(PointFromString("  { 3, -4.5 } "), Vec2(3, -4.5f));
    for (const char* wrong : {"", "{3,4,5}", "{,4}", "{3,}", "{}", "3,4", "}3,4{", "{{3,4}"}) {
        EXPECT_EQ(PointFromString(wrong), Vec2::ZERO) << wrong;
    }
    EXPECT_TRUE(SizeFromString("{3,4}").equals({3, 4}));

    expectRect(RectFromString("{{1,2},{3,4}}"), {1, 2, 3, 4});
    expectRect(RectFromString(" { {1, 2}, {3, 4} } "), {1, 2, 3, 4});
    for (const char* wrong : {"", "{1,2},{3,4}", "{{1,2}{3,4}}", "{{1,2},{3}}", "}}}{", "{{1,2,3,4}}"}) {
        expectRect(RectFromString(wrong), Rect::ZERO);
    }
}
