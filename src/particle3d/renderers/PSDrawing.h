#pragma once

#include <cstdint>

#include "math/Vec4.h"

namespace engine {

class Mat4;
class Node;
class Renderer;

/// One draw of a technique's particles, as the node wants it.
struct PSDrawing {
    enum Flag : uint16_t { BLOOM = 1, REFRACTION = 2 };

    Renderer& renderer;
    Node& node;
    /// Particles are placed in the world already: it only turns some of them.
    const Mat4& transform;
    Vec4 displayColor = Vec4::ONE;
    uint16_t renderFlags = 0;
    /// Over the scene, without a depth test.
    bool isOverlay = false;
    /// Nothing is queued when all particles are out of view.
    bool checkAABBVisible = true;
};

}  // namespace engine
