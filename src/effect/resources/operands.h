#pragma once

#include <numbers>

#include "effect/files/CGetInfo.h"
#include "effect/units/CDistribution.h"

namespace engine {

// The values that follow keywords are whole numbers in the units of authors. These turn them into the engine's.

inline constexpr float hundredths = 0.01f;
inline constexpr float perSecond = 0.001f;
inline constexpr float ofByte = 1 / 255.0f;
inline constexpr float degrees = std::numbers::pi_v<float> / 180;
inline constexpr float degreesPerSecond = degrees * perSecond;

inline ValueRange<int> readIntegers(CGetInfo& input) {
    return {input.integer(), input.integer()};
}

inline ValueRange<float> readRange(CGetInfo& input, float unit = 1) {
    return {input.whole() * unit, input.whole() * unit};
}

/// Low and high of x, then of y, then of z.
inline ValueRange<Vec3> readRanges(CGetInfo& input, float unit) {
    const ValueRange<float> x = readRange(input, unit), y = readRange(input, unit), z = readRange(input, unit);
    return {{x.low, y.low, z.low}, {x.high, y.high, z.high}};
}

}  // namespace engine
