#pragma once

#include <cstdint>
#include <vector>

#include "math/Vec3.h"

namespace engine {

class Scene;

/// The lights that shine on one model, in world space and as its shader takes them.
struct LightSet {
    /// Whatever the configuration allows: a shader has only so many uniforms.
    static constexpr int MOST_OF_A_KIND = 32;

    struct Placed {
        std::vector<Vec3> colors;
        std::vector<Vec3> positions;
        std::vector<float> inverseRanges;
    };

    /// Takes those of the scene that are on and share a bit with the mask. The scene may be null.
    void collect(const Scene* scene, uint32_t mask);
    /// Of directional, point and spot lights, a byte each from the lowest on.
    uint32_t getCounts() const;

    bool isLit = false;
    Vec3 ambient;
    std::vector<Vec3> directionalColors;
    std::vector<Vec3> directions;
    Placed points;
    Placed spots;
    std::vector<Vec3> spotDirections;
    std::vector<float> innerCosines;
    std::vector<float> outerCosines;
};

}  // namespace engine
