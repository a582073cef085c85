#pragma once

#include <cmath>
#include <numbers>

#include "particle3d/script/PSWords.h"

namespace engine {

/// A value that swings about a base.
struct PSDynamicAttributeOscillate {
    /// The square one is a sine too, but for the moments in which it crosses the base.
    enum OscillationType { OSCT_SINE, OSCT_SQUARE };
    friend PSWords wordsOf(OscillationType) { return {"sine", "square"}; }

    OscillationType oscillationType = OSCT_SINE;
    float frequency = 1;
    float phase = 0;
    float base = 0;
    float amplitude = 1;

    float getValue(float x) const {
        double wave = std::sin(phase + 2 * std::numbers::pi * (frequency * x));
        if (oscillationType == OSCT_SQUARE && std::abs(wave) < 1e-5) wave = wave > 0 ? 1 : -1;
        return static_cast<float>(base + amplitude * wave);
    }
};

}  // namespace engine
