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

TEST(Vector, EqualityAllowsForRounding) {
    EXPECT_TRUE(Vec2::ZERO.equals({1e-7f, 0}));
    EXPECT_FALSE(Vec2::ZERO.equals({2e-7f, 0}));
    EXPECT_TRUE(Vec2(1, 1).fuzzyEquals({1.5f, 0.5f}, 0.5f));
    EXPECT_FALSE(Vec2(1, 1).fuzzyEquals({1, 1.6f}, 0.5f));
}

TEST(Vector, ClampPrefersTheMaximum) {
    Vec2 v(5, -5);
    v.clamp({-1, -1}, {1, 1});
    EXPECT_EQ(v, Vec2(1, -1));
    v.clamp({0, 0}, {-1, -1});
    EXPECT_EQ(v, Vec2(-1, -1));
}

TEST(Vector, RotatesCounterClockwise) {
    const float right = std::numbers::pi_v<float> / 2;
    Vec2 v(2, 0);
    v.rotate(Vec2::ZERO, right);
    EXPECT_LT(v.distance({0, 2}), 1e-6f);
    EXPECT_LT(Vec2(2, 1).rotateByAngle({1, 1}, right).distance({1, 2}), 1e-6f);
}

TEST(Vector, SmoothMovesOnlyForwardsInTime) {
    Vec3 v;
    v.smooth({8, 0, 0}, 1, 3);
    EXPECT_EQ(v, Vec3(2, 0, 0));
    v.smooth({8, 0, 0}, -1, 3);
    EXPECT_EQ(v, Vec3(2, 0, 0));
    v.smooth({8, 0, 0}, 1, 0);
    EXPECT_EQ(v, Vec3(8, 0, 0));
}

TEST(Vector, ReadsPackedColours) {
    EXPECT_EQ(Vec3::fromColor(0xff0080), Vec3(1, 0, 128 / 255.0f));
    EXPECT_EQ(Vec4::fromColor(0xff000080), Vec4(1, 0, 0, 128 / 255.0f));
}

TEST(Lines, StandToEachOther) {
    struct Case {
        const char* what;
        Vec2 A, B, C, D;
        bool intersect, parallel, overlap, segmentsIntersect, segmentsOverlap;
    };
    const Case cases[] = {
        {"crossing", {0, 0}, {2, 2}, {0, 2}, {2, 0}, true, false, false, true, false},
        {"crossing beyond an end", {0, 0}, {1, 1}, {0, 4}, {4, 0}, true, false, false, false, false},
        {"parallel", {0, 0}, {1, 0}, {0, 1}, {1, 1}, false, true, false, false, false},
        {"one line, apart", {0, 0}, {1, 0}, {2, 0}, {3, 0}, false, false, true, false, false},
        {"one line, shared", {0, 0}, {2, 0}, {3, 0}, {1, 0}, false, false, true, false, true},
        {"no line", {1, 0}, {1, 0}, {0, 0}, {2, 0}, false, false, false, false, false},
    };
    for (const auto& [what, A, B, C, D, intersect, parallel, overlap, segmentsIntersect, segmentsOverlap] : cases) {
        SCOPED_TRACE(what);
        EXPECT_EQ(Vec2::isLineIntersect(A, B, C, D), intersect);
        EXPECT_EQ(Vec2::isLineParallel(A, B, C, D), parallel);
        EXPECT_EQ(Vec2::isLineOverlap(A, B, C, D), overlap);
        EXPECT_EQ(Vec2::isSegmentIntersect(A, B, C, D), segmentsIntersect);
        EXPECT_EQ(Vec2::isSegmentOverlap(A, B, C, D), segmentsOverlap);
    }
    EXPECT_EQ(Vec2::getIntersectPoint({0, 0}, {2, 2}, {0, 2}, {2, 0}), Vec2(1, 1));
    EXPECT_EQ(Vec2::getIntersectPoint({0, 1}, {1, 1}, {0, 2}, {1, 2}), Vec2::ZERO);
    Vec2 start, end;
    Vec2::isSegmentOverlap({0, 0}, {2, 0}, {3, 0}, {1, 0}, &start, &end);
    EXPECT_EQ(start, Vec2(1, 0));
    EXPECT_EQ(end, Vec2(2, 0));
}
