#include "renderer/Renderer.h"

#include "renderer/gl.h"

namespace engine {

void Renderer::clear() {
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

// Queues and commands land in the next steps.
void Renderer::render(bool) {}
void Renderer::clean() {}

void Renderer::setDepthTest(bool on) {
    if (on) {
        glEnable(GL_DEPTH_TEST);
    } else {
        glDisable(GL_DEPTH_TEST);
    }
}

}  // namespace engine
