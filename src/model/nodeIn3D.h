#pragma once

#include <algorithm>

#include "scene/Camera.h"

namespace engine {

/// What a 3D node adds to the flags of its visit: it and all that hangs on it are sorted by depth.
inline uint32_t flagsIn3D(const Node& node) {
    return Node::FLAGS_DEPTH_KEY_OWN | (node.isNoDepthTest() ? +Node::FLAGS_DEPTH_KEY_TO_CHILDREN : 0u);
}

/// Gives it the key of its own place in the visiting camera's view, unless it takes its parent's.
inline void updateDepthKeyIn3D(Node& node, uint32_t parentFlags) {
    const Camera* camera = Camera::getVisitingCamera();
    if (!camera || (parentFlags & Node::FLAGS_DEPTH_KEY_TO_CHILDREN)) return;
    node.setCameraDepthKey(camera->getViewDepthKey(node.getModelViewTransform()), false);
}

/// How much the transform stretches a length at the most.
inline float largestScale(const Mat4& transform) {
    const float* m = transform.m;
    return std::max({Vec3(m).length(), Vec3(m + 4).length(), Vec3(m + 8).length()});
}

}  // namespace engine
