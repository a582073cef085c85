#pragma once

#include <cmath>

#include "scene/Node.h"

namespace engine {

/// Texts placed by their middle would often begin between two pixels, and be blurred: they move up to the next one.
inline Mat4 sharpTransform(const Node& node, const Mat4& transform) {
    Mat4 result = transform;
    const Vec2& anchor = node.getAnchorPointInPoints();
    if (!node.isIgnoreAnchorPointForPosition()) {
        result.translate(anchor.x - std::floor(anchor.x), anchor.y - std::floor(anchor.y), 0);
    }
    return result;
}

}  // namespace engine
