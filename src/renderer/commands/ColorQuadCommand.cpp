#include "renderer/commands/ColorQuadCommand.h"

#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

void ColorQuadCommand::execute() {
    if (!program) return;
    program->use();
    program->setUniformsForBuiltins(modelView);
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION | GLProgram::MASK_COLOR);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 3, GL_FLOAT, GL_FALSE, 0, corners.data());
    glVertexAttribPointer(GLProgram::SLOT_COLOR, 4, GL_FLOAT, GL_FALSE, 0, colors.data());
    GLStateCache::blendFunc(blend.src, blend.dst);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    Renderer::getCurrent()->countDraw(4);
}

}  // namespace engine
