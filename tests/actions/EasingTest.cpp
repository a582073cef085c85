#include <gtest/gtest.h>

#include "actions/ActionEase.h"
#include "actions/ActionFloat.h"
#include "actions/MoveBy.h"
#include "scene/Node.h"

using namespace engine;
using easing::EasingType;

TEST(Easing, CurvesHaveTheirShapes) {
    // After a fifth and after seven tenths of the time.
    const struct {
        EasingType type;
        float early, late;
    } cases[] = {
        {EasingType::Linear, 0.200000f, 0.700000f},       {EasingType::SineIn, 0.048943f, 0.546010f},
        {EasingType::SineOut, 0.309017f, 0.891007f},      {EasingType::SineInOut, 0.095492f, 0.793893f},
        {EasingType::QuadIn, 0.040000f, 0.490000f},       {EasingType::QuadOut, 0.360000f, 0.910000f},
        {EasingType::QuadInOut, 0.080000f, 0.820000f},    {EasingType::CubicIn, 0.008000f, 0.343000f},
        {EasingType::CubicOut, 0.488000f, 0.973000f},     {EasingType::CubicInOut, 0.032000f, 0.892000f},
        {EasingType::QuartIn, 0.001600f, 0.240100f},      {EasingType::QuartOut, 0.590400f, 0.991900f},
        {EasingType::QuartInOut, 0.012800f, 0.935200f},   {EasingType::QuintIn, 0.000320f, 0.168070f},
        {EasingType::QuintOut, 0.672320f, 0.997570f},     {EasingType::QuintInOut, 0.005120f, 0.961120f},
        {EasingType::ExpoIn, 0.002906f, 0.124000f},       {EasingType::ExpoOut, 0.750000f, 0.992188f},
        {EasingType::ExpoInOut, 0.007812f, 0.968750f},    {EasingType::CircIn, 0.020204f, 0.285857f},
        {EasingType::CircOut, 0.600000f, 0.953939f},      {EasingType::CircInOut, 0.041742f, 0.900000f},
        {EasingType::ElasticIn, -0.001953f, 0.125000f},   {EasingType::ElasticOut, 1.125000f, 1.003906f},
        {EasingType::ElasticInOut, 0.007812f, 1.015625f}, {EasingType::BackIn, -0.046451f, 0.092868f},
        {EasingType::BackOut, 0.705802f, 1.080200f},      {EasingType::BackInOut, -0.092556f, 1.078833f},
        {EasingType::BounceIn, 0.060000f, 0.319375f},     {EasingType::BounceOut, 0.302500f, 0.930625f},
        {EasingType::BounceInOut, 0.113750f, 0.955000f},  {EasingType(31), 0.095492f, 0.793893f},
        {EasingType(-2), 0.095492f, 0.793893f},
    };
    for (const auto& [type, early, late] : cases) {
        const auto at = [type = type](float time) { return easing::easeByType(time, type, nullptr); };
        EXPECT_NEAR(at(0.2f), early, 2e-6) << int(type);
        EXPECT_NEAR(at(0.7f), late, 2e-6) << int(type);
        const bool isExponential = type >= EasingType::ExpoIn && type <= EasingType::ExpoInOut;
        EXPECT_NEAR(at(0), 0, isExponential ? 5e-4 : 1e-6) << int(type);
        EXPECT_NEAR(at(1), 1, isExponential ? 1.1e-3 : 1e-6) << int(type);
    }
    EXPECT_EQ(easing::expoIn(0), 0);
    EXPECT_EQ(easing::expoIn(1), 0.999f) << "games count on it";
}

TEST(Easing, CurvesTakeParameters) {
    const float points[] = {9, 0, 9, 0, 9, 1, 9, 1}, period[] = {0.45f}, none[] = {0};
    EXPECT_FLOAT_EQ(easing::easeByType(0.25f, EasingType::Custom, points), 0.15625f);
    EXPECT_EQ(easing::easeByType(0.25f, EasingType::Custom, nullptr), 0.25f);
    EXPECT_NEAR(easing::easeByType(0.3f, EasingType::ElasticInOut, period), 0.023939f, 1e-6);
    EXPECT_NEAR(easing::easeByType(0.3f, EasingType::ElasticInOut, none), 0.023939f, 1e-6);
    EXPECT_NEAR(easing::easeByType(0.2f, EasingType::ElasticOut, none), 1.125f, 2e-6);
}

TEST(Easing, EasesBendTheTimeOfTheirAction) {
    float value = -1;
    ActionInterval* inner = ActionFloat::create(2, 0, 1, [&](float number) { value = number; });
    EaseBezierAction* bezier = EaseBezierAction::create(inner);
    bezier->setBezierParameters(0, 0.2f, 0.9f, 1);
    // How far the action is after a fifth of the time; and the same of the reversed ease, whose action runs back.
    const struct {
        const char* what;
        ActionInterval* ease;
        float there, back;
    } cases[] = {
        {"rate in", EaseIn::create(inner, 2), 0.04f, 1 - 0.447214f},
        {"rate out", EaseOut::create(inner, 2), 0.447214f, 1 - 0.04f},
        {"rate both", EaseInOut::create(inner, 3), 0.032f, 1 - 0.032f},
        {"sine", EaseSineIn::create(inner), 0.048943f, 1 - 0.309017f},
        {"exponential", EaseExponentialOut::create(inner), 0.75f, 1 - 0.002906f},
        {"bounce", EaseBounceIn::create(inner), 0.06f, 1 - 0.3025f},
        {"back", EaseBackIn::create(inner), -0.046451f, 1 - 0.705802f},
        {"elastic", EaseElasticOut::create(inner), 1.125f, 1 + 0.001953f},
        {"quadratic stays", EaseQuadraticActionIn::create(inner), 0.04f, 1 - 0.04f},
        {"circle stays", EaseCircleActionOut::create(inner), 0.6f, 1 - 0.6f},
        {"bezier", bezier, 0.1712f, 1 - 0.8768f},
    };
    const auto valueAfterAFifth = [&, node = Node::create()](ActionInterval* ease) {
        ease->startWithTarget(node);
        ease->update(0.2f);
        return value;
    };
    for (const auto& [what, ease, there, back] : cases) {
        EXPECT_EQ(ease->getDuration(), 2) << what;
        EXPECT_NEAR(valueAfterAFifth(ease->clone()), there, 2e-6) << what;
        EXPECT_NEAR(valueAfterAFifth(ease->reverse()), back, 2e-6) << what;
    }
}

TEST(Easing, EasesDriveTheirAction) {
    Node* node = Node::create();
    MoveTo* oneWay = MoveTo::create(1, Vec2(100, 0));
    ActionInterval* ease = EaseIn::create(oneWay, 2);
    ease->startWithTarget(node);
    ease->step(0);
    ease->step(0.5f);
    EXPECT_EQ(node->getPositionX(), 25);
    ease->step(0.5f);
    EXPECT_EQ(node->getPositionX(), 100);
    EXPECT_TRUE(ease->isDone());
    ease->stop();
    EXPECT_EQ(oneWay->getTarget(), nullptr);

    EXPECT_EQ(ease->reverse(), nullptr) << "its action has no way back";
    EXPECT_EQ(EaseSineIn::create(EaseRateAction::create(oneWay, 2))->clone(), nullptr);
    EXPECT_EQ(EaseSineIn::create(nullptr), nullptr);
}
