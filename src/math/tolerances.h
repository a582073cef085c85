#pragma once

namespace engine {

/// 2^-23: points, sizes and float values closer than this are equal.
inline constexpr float FLOAT_EPSILON = 1.1920929e-7f;
/// Vectors shorter than this can't be normalised, matrices with a smaller determinant can't be inverted.
inline constexpr float MATH_TOLERANCE = 2e-37f;
/// Keeps the angle between parallel vectors finite.
inline constexpr float MATH_SMALL = 1e-37f;
/// For quaternions and rotation axes, which need a sounder length than vectors do.
inline constexpr float MATH_EPSILON = 1e-6f;

}  // namespace engine
