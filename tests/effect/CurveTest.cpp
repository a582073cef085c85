#include <gtest/gtest.h>

#include "effect/units/curveBuilders.h"

using namespace engine;

static RangeKey key(int time, float value) {
    return {time, {value, value}};
}

TEST(EffectCurves, RunFromKeyToKeyAndHoldBeyondThem) {
    for (const bool baked : {false, true}) {
        const CDistribution<float> curve({{50, 2}, {150, 12}, {200, 0}}, baked);
        for (const auto& [age, value] : {std::pair(-20, 2.0f), {0, 2}, {75, 4.5f}, {150, 12}, {175, 6}, {9000, 0}}) {
            EXPECT_FLOAT_EQ(curve.Sample(age), value) << age << (baked ? " baked" : "");
        }
    }
    const CDistribution<float> stepped({{0, 1}, {100, 1}, {100, 7}});
    EXPECT_EQ(stepped.Sample(99), 1);
    EXPECT_EQ(stepped.Sample(100), 7);
    EXPECT_EQ(RangeCurve<float>(RangeKeys{{0, {1, 3}}}).Sample(500).at(0.5f), 2);
}

TEST(EffectCurves, SegmentsAreZeroWhereNoneHolds) {
    const std::vector<CurveKey<float>> expected{{0, 0}, {200, 0}, {200, 3}, {500, 3}, {500, 0}, {1000, 0}};
    EXPECT_EQ(keysOfSegments<float>({{200, 500, 3}}, 1000), expected);
}

TEST(EffectCurves, ChangesOfSpeedAddUp) {
    EXPECT_EQ(BuildRateCurve({}, {{0, 100, 0.5f}}), (RangeKeys{key(0, 0), key(100, 50)}));
    EXPECT_EQ(BuildRateCurve({InitRangeCurve(200, 400, {1, 1})}, {{240, 300, 0.5f}}),
              (RangeKeys{key(0, 0), key(200, 0), key(200, 1), key(240, 1), key(300, 31), key(400, 31)}));
}

TEST(EffectCurves, ColourAndAlphaKeysMerge) {
    const auto even = [](int time, const Vec4& color) { return ColorKeys::value_type{time, {color, color}}; };
    EXPECT_EQ(MergeColorCurves({even(0, {0, 0, 0, 0}), even(100, {200, 0, 0, 0})}, {even(50, {0, 0, 0, 90})}),
              (ColorKeys{even(0, {0, 0, 0, 90}), even(50, {100, 0, 0, 90}), even(100, {200, 0, 0, 90})}));
}
