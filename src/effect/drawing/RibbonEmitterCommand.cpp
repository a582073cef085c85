#include "effect/drawing/RibbonEmitterCommand.h"

#include "effect/emitters/RibbonEmitterBase.h"
#include "renderer/Renderer.h"
#include "renderer/buffers/VertexBufferAllocator.h"
#include "renderer/gl.h"

namespace engine {

using Shaders = EffectShaderCache;
using RibbonVertex = RibbonStrip::Vertex;

static constexpr EffectProgram::Attribute ribbonLayout[] = {
    {Shaders::RIBBON_POSITION, 3, offsetof(RibbonVertex, position)},
    {Shaders::RIBBON_TEX_COORD, 2, offsetof(RibbonVertex, texCoord)},
    {Shaders::RIBBON_COLOR, 4, offsetof(RibbonVertex, color), true},
};

static VertexBufferAllocator& allocator() {
    return *Renderer::getCurrent()->getRibbonVertexAllocator();
}

RibbonEmitterCommand::RibbonEmitterCommand(const RibbonEmitterBase& emitter)
    : _emitter(emitter),
      _program(Shaders::Family::RIBBONS,
               emitter.getResource().m_PremultipliedBlend ? +Shaders::PREMULTIPLIED_BLEND : 0) {
    allocator().addUsers(1);
}

RibbonEmitterCommand::~RibbonEmitterCommand() {
    if (Renderer::getCurrent()) allocator().addUsers(-1);
}

std::span<const RibbonVertex> RibbonEmitterCommand::updateVertices(const Mat4& view) const {
    static RibbonStrip strip;
    strip.begin(_emitter.getRibbons(), view);
    _emitter.addRibbonsTo(strip);
    return strip.getVertices();
}

void RibbonEmitterCommand::draw(const Mat4& view, const Mat4& viewProjection) {
    const std::span<const RibbonVertex> vertices = updateVertices(view);
    const int count = static_cast<int>(vertices.size());
    VertexBuffer* buffer = nullptr;
    int first = 0;
    if (count == 0 || !_program || !allocator().allocate(count, &buffer, &first)) return;
    buffer->updateVertices(vertices.data(), count, first);

    _program.begin(_emitter.getResource(), view, viewProjection);
    EffectProgram::useVertices(buffer->getVBO(), sizeof(RibbonVertex), ribbonLayout);
    glDrawArrays(GL_TRIANGLE_STRIP, first, count);
    EffectProgram::end(count);
}

}  // namespace engine
