#pragma once

#include <cmath>

namespace engine {

/// The way of a value from `start` to `end`.
struct CDFloatInterpolator {
    enum class Type { LINEAR, S_CURVE, EXPONENTIAL };

    Type interpolationType = Type::LINEAR;
    float start = 0;
    float end = 0;

    /// `t` is the share of the time that has passed.
    float interpolate(float t) const {
        if (!(t < 1)) return end;
        const float way = end - start;
        switch (interpolationType) {
            case Type::LINEAR:
                return start + way * t;
            case Type::S_CURVE:
                return start + way * static_cast<float>((3.0 - 2.0 * t) * t * t);
            case Type::EXPONENTIAL:
                if (end <= start) return start + way * (1 - std::exp2(-10 * t));
                return t == 0 ? start : start + way * (std::exp2(10 * (t - 1)) - 0.001f);
        }
        return 0;
    }
};

}  // namespace engine
