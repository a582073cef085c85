#pragma once

namespace engine {

inline constexpr float radiansPerDegree = 0.017453292f;
inline constexpr float degreesPerRadian = 57.29578f;

}  // namespace engine
