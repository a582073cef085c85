#pragma once

#include "math/Vec2.h"

namespace engine {

class Node;

/// Where a script wants a node to walk, and how.
struct WalkRequest {
    Vec2 target;
    float speedFactor = 1;
    /// Another walker to follow, or null.
    Node* tracked = nullptr;
    /// Above 0: it is enough to come this near.
    float range = 0;
    /// Searches the whole grid, not only what is in view.
    bool global = false;
    /// Plans anew even when nearly the same was asked for within the last second.
    bool force = false;
};

}  // namespace engine
