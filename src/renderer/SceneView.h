#pragma once

namespace engine {

class AABB;
class Mat4;

/// What drawing must know of the scene. scene/ fills it when it starts; until then the matrices are identities, no time
/// passes and no camera visits.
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
    /// Pixels a point.
    float (*contentScaleFactor)();
    /// Do new textures filter linearly?
    bool (*textureAntiAlias)();
    /// Are sprite sheets, and what goes with them, loaded at half their size?
    bool (*lowResolution)();
};
extern SceneView sceneView;

}  // namespace engine
