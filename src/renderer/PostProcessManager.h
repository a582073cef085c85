#pragma once

namespace engine {

class Renderer;

/// Effects over the finished picture of a camera. None exists yet, so every render goes straight to its target.
class PostProcessManager {
public:
    static PostProcessManager* getInstance() {
        static PostProcessManager manager;
        return &manager;
    }

    /// False when the picture needs nothing: then endRender isn't called.
    bool beginRender(Renderer*) { return false; }
    void endRender(Renderer*) {}
    /// Between a camera's visit and its picture: what glows is drawn by itself and blurred.
    void renderGlow(Renderer*) {}
};

}  // namespace engine
