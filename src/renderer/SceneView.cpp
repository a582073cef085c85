#include "renderer/SceneView.h"

#include "math/Mat4.h"

namespace engine {

static const Mat4& identity() {
    return Mat4::IDENTITY;
}

SceneView sceneView{
    .modelView = identity,
    .projection = identity,
    .cameraView = []() -> const Mat4* { return nullptr; },
    .isVisible = [](const AABB&) { return true; },
    .runningTime = [] { return 0.0f; },
    .frame = [] { return 0u; },
    .resetMatrices = [] {},
    .contentScaleFactor = [] { return 1.0f; },
    .textureAntiAlias = [] { return true; },
    .lowResolution = [] { return false; },
};

}  // namespace engine
