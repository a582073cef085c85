#pragma once

#include "base/RefPtr.h"
#include "renderer/Renderer.h"
#include "scene/Camera.h"

namespace engine {

class Director;

/// One camera's turn while the renderer draws: its target, its projection and its state, and the former ones again.
class CameraPass {
public:
    enum Kind {
        PICTURE,
        PICTURE_OVER,  ///< upon what the target shows already
        SHADOW_MAP,
    };
    CameraPass(Director& director, Camera& camera, Kind kind) : _director(director), _camera(&camera), _kind(kind) {}

    void begin();
    void end();

private:
    Director& _director;
    const RefPtr<Camera> _camera;
    const Kind _kind;
    Renderer::ScissorMapping _outerScissor;
};

}  // namespace engine
