#pragma once

namespace engine {

/// Collects the commands that a visit queues, and draws them in order.
class Renderer {
public:
    void clear();
    void render(bool postProcess);
    /// Drops what was queued.
    void clean();
    void setDepthTest(bool on);
};

}  // namespace engine
