#include "model/props/DrawNode3D.h"

#include "base/autoreleased.h"
#include "model/nodeIn3D.h"
#include "renderer/GLStateCache.h"
#include "renderer/commands/QueueStateGuard.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/frameCommand.h"

namespace engine {

DrawNode3D* DrawNode3D::create() {
    return autoreleased(new DrawNode3D);
}

void DrawNode3D::drawLine(const Vec3& from, const Vec3& to, const Color4F& color) {
    _shapes->lines.insert(_shapes->lines.end(), {{from, color}, {to, color}});
}

void DrawNode3D::drawCube(const std::array<Vec3, 8>& corners, const Color4F& color) {
    for (int i = 0; i < 4; ++i) {
        const int next = (i + 1) % 4;
        drawLine(corners[i], corners[next], color);
        drawLine(corners[i + 4], corners[next + 4], color);
        drawLine(corners[i], corners[i + 4], color);
    }
}

void DrawNode3D::drawTriangle(const Vec3& a, const Vec3& b, const Vec3& c, const Color4F& color) {
    _shapes->triangles.insert(_shapes->triangles.end(), {{a, color}, {b, color}, {c, color}});
}

void DrawNode3D::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (renderer->renderingGlobalEffects || (_shapes->lines.empty() && _shapes->triangles.empty())) return;
    updateDepthKeyIn3D(*this, flags);
    flags |= flagsIn3D(*this);
    CustomCommand& command = frameCommand(*renderer, _command, *this, flags);
    command.init(_globalZOrder, transform, flags);
    command.func = [this, shapes = _shapes, transform, depthTest = _depthTest && !command.noDepthTest] {
        drawShapes(*shapes, transform, depthTest);
    };
    renderer->addCommand(&command);
}

void DrawNode3D::drawShapes(const Shapes& shapes, const Mat4& transform, bool depthTest) const {
    const QueueStateGuard guard;
    GLStateCache::set(DrawSetting::DEPTH_TEST, depthTest);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, depthTest);
    GLStateCache::set(DrawSetting::CULL_FACE, false);
    GLStateCache::blendFunc(_blend.src, _blend.dst);
    GLProgram* program = GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_COLOR);
    program->use();
    program->setUniformsForBuiltins(transform);
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION | GLProgram::MASK_COLOR);
    glBindBuffer(GL_ARRAY_BUFFER, 0);

    const auto drawAs = [](unsigned primitive, const std::vector<Vertex>& vertices) {
        if (vertices.empty()) return;
        glVertexAttribPointer(GLProgram::SLOT_POSITION, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), &vertices[0].position);
        glVertexAttribPointer(GLProgram::SLOT_COLOR, 4, GL_FLOAT, GL_FALSE, sizeof(Vertex), &vertices[0].color);
        glDrawArrays(primitive, 0, static_cast<int>(vertices.size()));
        Renderer::getCurrent()->countDraw(vertices.size());
    };
    drawAs(GL_TRIANGLES, shapes.triangles);
    if (_lineWidth > 0) glLineWidth(_lineWidth);
    drawAs(GL_LINES, shapes.lines);
    glLineWidth(1);
}

}  // namespace engine
