#pragma once

#include <array>
#include <cstdint>

#include "scene/CameraPass.h"
#include "scene/ShadowMaps.h"

namespace engine {

class Scene;

/// Draws scenes camera by camera: the visit queues what the camera sees, then the renderer draws that into the camera's
/// target. Before the cameras come the shadows: the same, seen from each light that casts them.
class SceneDrawing {
public:
    explicit SceneDrawing(Director& director) : _director(director) {}

    enum When {
        AT_ONCE,  ///< each camera's picture after its visit
        QUEUED,   ///< all of them with what the renderer draws next
        NEVER,    ///< a frame passes unseen
    };
    void draw(Scene& scene, When when);
    /// Only what one camera sees. False when no visible camera has exactly this flag.
    bool drawWithCameraFlag(Scene& scene, unsigned short flag);

    /// The lights' shadows. Whoever makes them fills this in.
    ShadowMaps shadowMaps;

private:
    void drawShadows(Scene& scene, When when);
    void drawCamera(Scene& scene, Camera& camera, CameraPass::Kind kind, When when, uint32_t flags = 0);
    void visit(Scene& scene, Camera& camera, When when, uint32_t flags);
    bool takesOverNodes(const Camera& camera);

    Director& _director;
    std::array<int, 16> _lastCameras{};  // Their ids, for each bit of a camera mask.
};

}  // namespace engine
