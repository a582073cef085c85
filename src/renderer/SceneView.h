#pragma once

namespace engine {

class AABB;
class Mat4;

/// What the engine's own uniforms are made of. scene/ fills it when it starts; until then the matrices are identities,
/// no time passes and no camera visits.
struct SceneView {
    const Mat4& (*modelView)();
    const Mat4& (*projection)();
    /// Null while no camera visits the scene.
    const Mat4* (*cameraView)();
    /// Does the visiting camera see any of the box?
    bool (*isVisible)(const AABB& box);
    /// In seconds.
    float (*runningTime)();
    /// The number of the frame.
    unsigned (*frame)();
    void (*resetMatrices)();
};
extern SceneView sceneView;

}  // namespace engine
