#pragma once

namespace engine::easing {

// Curves that bend a time line: each turns a part of a motion's time, from 0 to 1, into how far the motion is. Back and
// elastic curves leave that range on the way. Most end at exactly 0 and 1; the exponential ones only come close.

/// The numbers stand in the key frames of animation files.
enum class EasingType : int {
    Custom = -1,
    Linear,
    SineIn,
    SineOut,
    SineInOut,
    QuadIn,
    QuadOut,
    QuadInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuartIn,
    QuartOut,
    QuartInOut,
    QuintIn,
    QuintOut,
    QuintInOut,
    ExpoIn,
    ExpoOut,
    ExpoInOut,
    CircIn,
    CircOut,
    CircInOut,
    ElasticIn,
    ElasticOut,
    ElasticInOut,
    BackIn,
    BackOut,
    BackInOut,
    BounceIn,
    BounceOut,
    BounceInOut,
};

/// The period of the elastic curves unless another is given.
constexpr float elasticPeriod = 0.3f;

/// An unknown number gives sineInOut. The parameters, which may be null, are the four points of customCurve, or the
/// period of an elastic curve.
float easeByType(float t, EasingType type, const float* parameters);

float linear(float t);
float sineIn(float t);
float sineOut(float t);
float sineInOut(float t);
float quadIn(float t);
float quadOut(float t);
float quadInOut(float t);
float cubicIn(float t);
float cubicOut(float t);
float cubicInOut(float t);
float quartIn(float t);
float quartOut(float t);
float quartInOut(float t);
float quintIn(float t);
float quintOut(float t);
float quintInOut(float t);
float expoIn(float t);
float expoOut(float t);
float expoInOut(float t);
float circIn(float t);
float circOut(float t);
float circInOut(float t);
float backIn(float t);
float backOut(float t);
float backInOut(float t);
float bounceCurve(float t);
float bounceIn(float t);
float bounceOut(float t);
float bounceInOut(float t);

float elasticIn(float t, float period);
float elasticOut(float t, float period);
float elasticInOut(float t, float period);
float rateIn(float t, float rate);
float rateOut(float t, float rate);
float rateInOut(float t, float rate);

/// Four points as x and y, of which only the heights count: the curve's height after this part of its parameter.
float customCurve(float t, const float* points);
float bezierValue(float a, float b, float c, float d, float t);

}  // namespace engine::easing
