#pragma once

#include "renderer/Renderer.h"
#include "renderer/targets/FrameBuffer.h"

namespace engine {

class Texture2D;

/// Leads drawing into a texture, with depth and stencil of its own. The window's points fill the texture's content.
class Grabber {
public:
    /// False when the texture can't be drawn into.
    bool grab(Texture2D* texture);
    /// The texture begins transparent.
    void beforeRender();
    void afterRender();

private:
    RefPtr<experimental::FrameBuffer> _frameBuffer;
    // Between the two, what was in force before.
    int _savedViewport[4] = {};
    Renderer::ScissorMapping _savedScissor;
    bool _wasScissored = false;
    bool _savedPremultiplied = false;
};

}  // namespace engine
