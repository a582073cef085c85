#pragma once

namespace engine {

class Renderer;

/// Effects over the finished picture of a camera. postprocess/ fills the renderer's when it is first used; until then
/// every render goes straight to its target.
struct PostProcessHooks {
    /// Between a camera's visit and its picture: what glows is drawn by itself and blurred.
    void (*renderGlow)(Renderer*) = [](Renderer*) {};
    /// False when the picture needs nothing: then endRender isn't called.
    bool (*beginRender)(Renderer*) = [](Renderer*) { return false; };
    void (*endRender)(Renderer*) = [](Renderer*) {};
    /// The renderer drops its commands, so the effects must drop those that were handed to them.
    void (*forgetCommands)() = [] {};
};

}  // namespace engine
