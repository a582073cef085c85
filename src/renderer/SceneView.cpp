#include "renderer/SceneView.h"

#include "math/Mat4.h"

namespace engine {

static const Mat4& identity() {
    return Mat4::IDENTITY;
}

SceneView sceneView{
    identity, identity, []() -> const Mat4* { return nullptr; }, [] { return 0.0f; }, [] {},
};

}  // namespace engine
