#pragma once

#include <vector>

#include "base/Ref.h"
#include "math/Vec2.h"

namespace engine::armature {

/// An outline for collisions.
class ContourData : public Ref {
public:
    void addVertex(const Vec2& vertex) { vertices.push_back(vertex); }

    std::vector<Vec2> vertices;
};

}  // namespace engine::armature
