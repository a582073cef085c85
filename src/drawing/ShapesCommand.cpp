#include "drawing/ShapesCommand.h"

#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

void ShapesCommand::execute() {
    if (!program) return;
    program->use();
    program->setUniformsForBuiltins(modelView);
    program->setUniformLocationWith4f(program->getUniformLocation("u_color"), color.r, color.g, color.b, color.a);
    GLStateCache::blendFunc(blend.src, blend.dst);
    if (shapes->getKind() == ShapeBuffer::Kind::LINES && lineWidth > 0) glLineWidth(lineWidth);
    shapes->draw();
    checkGLError();
}

}  // namespace engine
