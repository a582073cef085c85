#include "actions/easing.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "math/curves.h"

namespace engine::easing {

static constexpr float pi = 3.1415927f;
static constexpr float halfPi = 1.5707964f;

// In the curves that bend at both ends, u is the doubled time: below 1 lies the first half of the motion.

float linear(float t) {
    return t;
}

float sineIn(float t) {
    return 1 - std::cos(t * halfPi);
}
float sineOut(float t) {
    return std::sin(t * halfPi);
}
float sineInOut(float t) {
    return -0.5f * (std::cos(pi * t) - 1);
}

float quadIn(float t) {
    return t * t;
}
float quadOut(float t) {
    return -t * (t - 2);
}
float quadInOut(float t) {
    const float u = t * 2;
    if (u < 1) return 0.5f * u * u;
    const float v = u - 1;
    return -0.5f * (v * (v - 2) - 1);
}

float cubicIn(float t) {
    return t * t * t;
}
float cubicOut(float t) {
    return cubicIn(t - 1) + 1;
}
float cubicInOut(float t) {
    const float u = t * 2;
    return u < 1 ? 0.5f * cubicIn(u) : 0.5f * (cubicIn(u - 2) + 2);
}

float quartIn(float t) {
    return t * t * t * t;
}
float quartOut(float t) {
    return -(quartIn(t - 1) - 1);
}
float quartInOut(float t) {
    const float u = t * 2;
    return u < 1 ? 0.5f * quartIn(u) : -0.5f * (quartIn(u - 2) - 2);
}

float quintIn(float t) {
    return t * t * t * t * t;
}
float quintOut(float t) {
    return quintIn(t - 1) + 1;
}
float quintInOut(float t) {
    const float u = t * 2;
    return u < 1 ? 0.5f * quintIn(u) : 0.5f * (quintIn(u - 2) + 2);
}

// Games count on what these miss at the ends.
float expoIn(float t) {
    return t == 0 ? 0 : std::exp2(10 * (t - 1)) - 0.001f;
}
float expoOut(float t) {
    return t == 1 ? 1 : 1 - std::exp2(-10 * t);
}
float expoInOut(float t) {
    const float v = t * 2 - 1;
    return v < 0 ? 0.5f * std::exp2(10 * v) : 0.5f * (2 - std::exp2(-10 * v));
}

// An ease around another may hand it a time beyond 0 or 1. Where a curve has no value there it stays at its end: what
// is no number would stick to the node for good.

float circIn(float t) {
    // Close to 1 a float's root would climb in steps.
    return static_cast<float>(1 - std::sqrt(std::max<double>(1 - t * t, 0)));
}
float circOut(float t) {
    return std::sqrt(std::max(1 - (t - 1) * (t - 1), 0.0f));
}
float circInOut(float t) {
    const float u = t * 2;
    return u < 1 ? 0.5f * circIn(u) : 0.5f * (circOut(u - 1) + 1);
}

/// How far a curve goes back before it starts, or beyond its end.
static constexpr float overshoot = 1.70158f;
static constexpr float overshootInOut = 2.5949094f;

static float pullBack(float t, float overshoot) {
    return t * t * ((overshoot + 1) * t - overshoot);
}
float backIn(float t) {
    return pullBack(t, overshoot);
}
float backOut(float t) {
    return 1 - pullBack(1 - t, overshoot);
}
float backInOut(float t) {
    const float u = t * 2;
    return u < 1 ? 0.5f * pullBack(u, overshootInOut) : 1 - 0.5f * pullBack(2 - u, overshootInOut);
}

/// Four arcs, each lower than the one before.
float bounceCurve(float t) {
    const auto arc = [t](float middle, float lowest) { return 7.5625f * (t - middle) * (t - middle) + lowest; };
    if (t < 1 / 2.75) return arc(0, 0);
    if (t < 2 / 2.75) return arc(1.5f / 2.75f, 0.75f);
    if (t < 2.5 / 2.75) return arc(2.25f / 2.75f, 0.9375f);
    return arc(2.625f / 2.75f, 0.984375f);
}
float bounceIn(float t) {
    return 1 - bounceCurve(1 - t);
}
float bounceOut(float t) {
    return bounceCurve(t);
}
float bounceInOut(float t) {
    return t < 0.5f ? bounceIn(t * 2) * 0.5f : bounceCurve(t * 2 - 1) * 0.5f + 0.5f;
}

/// Without a period there would be nothing to divide by.
static float swing(float t, float period, float periodForNone) {
    if (period == 0) period = periodForNone;
    return std::sin((t - period / 4) * (2 * pi) / period);
}
float elasticIn(float t, float period) {
    if (t == 0 || t == 1) return t;
    const float v = t - 1;
    return -std::exp2(10 * v) * swing(v, period, elasticPeriod);
}
float elasticOut(float t, float period) {
    if (t == 0 || t == 1) return t;
    return std::exp2(-10 * t) * swing(t, period, elasticPeriod) + 1;
}
float elasticInOut(float t, float period) {
    if (t == 0 || t == 1) return t;
    const float v = t * 2 - 1;
    const float wave = swing(v, period, elasticPeriod * 1.5f);
    return v < 0 ? -0.5f * std::exp2(10 * v) * wave : std::exp2(-10 * v) * wave * 0.5f + 1;
}

float rateIn(float t, float rate) {
    const float power = std::pow(t, rate);
    return std::isfinite(power) ? power : std::clamp(t, 0.0f, 1.0f);
}
float rateOut(float t, float rate) {
    return rateIn(t, 1 / rate);
}
float rateInOut(float t, float rate) {
    const float u = t * 2;
    return u < 1 ? 0.5f * rateIn(u, rate) : 1 - 0.5f * rateIn(2 - u, rate);
}

float bezierValue(float a, float b, float c, float d, float t) {
    return bezierTo(a, b, c, d, t);
}
float customCurve(float t, const float* points) {
    return points ? bezierValue(points[1], points[3], points[5], points[7], t) : t;
}

float easeByType(float t, EasingType type, const float* parameters) {
    const float period = parameters ? parameters[0] : elasticPeriod;
    switch (type) {
        case EasingType::Custom:
            return customCurve(t, parameters);
        case EasingType::ElasticIn:
            return elasticIn(t, period);
        case EasingType::ElasticOut:
            return elasticOut(t, period);
        case EasingType::ElasticInOut:
            return elasticInOut(t, period);
        default:
            break;
    }
    using Curve = float (*)(float);
    static constexpr Curve none = nullptr;  // Those above.
    static constexpr Curve curves[] = {
        linear,   sineIn,     sineOut,   sineInOut, quadIn,     quadOut,   quadInOut,   cubicIn,
        cubicOut, cubicInOut, quartIn,   quartOut,  quartInOut, quintIn,   quintOut,    quintInOut,
        expoIn,   expoOut,    expoInOut, circIn,    circOut,    circInOut, none,        none,
        none,     backIn,     backOut,   backInOut, bounceIn,   bounceOut, bounceInOut,
    };
    const auto number = static_cast<unsigned>(type);
    return number < std::size(curves) ? curves[number](t) : sineInOut(t);
}

}  // namespace engine::easing
