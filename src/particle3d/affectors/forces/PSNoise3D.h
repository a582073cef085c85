#pragma once

#include <array>
#include <cstdint>

namespace engine {

/// Smooth noise in space, never negative: octaves of gradient noise, each of twice the frequency of the one before.
struct PSNoise3D {
    /// Further ones are finer than a position can tell, and only take time.
    static constexpr int mostOctaves = 32;
    static const std::array<uint8_t, 256> permutation;

    uint16_t octaves = 2;
    float frequency = 1;
    float amplitude = 1;
    /// From one octave's amplitude to the next one's.
    float persistence = 1;

    double noise(double x, double y, double z) const;
};

}  // namespace engine
