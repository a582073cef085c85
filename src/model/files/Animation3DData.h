#pragma once

#include <string>
#include <vector>

#include "math/Vec4.h"

namespace engine {

/// The keys of one animation of a model file.
struct Animation3DData {
    struct Channel {
        enum Target { TRANSLATION, ROTATION, SCALE };
        enum Interpolation { STEP, LINEAR, CUBICSPLINE };

        std::string node;
        Target target = TRANSLATION;
        Interpolation interpolation = LINEAR;
        std::vector<float> times;  // At least one, rising.
        /// One for each time; of a spline three: the tangent that comes in, the value, the tangent that goes out.
        std::vector<Vec4> values;
    };

    std::vector<Channel> channels;
    float duration = 0;
};

}  // namespace engine
