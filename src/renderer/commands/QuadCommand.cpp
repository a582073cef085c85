#include "renderer/commands/QuadCommand.h"

namespace engine {

void QuadCommand::init(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend,
                       TexturedQuad* quads, int quadCount, const Mat4& modelView, uint32_t flags,
                       const uint16_t* indices) {
    Triangles triangles = Triangles::ofQuads(quads, quadCount);
    triangles.indices = indices;
    TrianglesCommand::init(order, texture, state, blend, triangles, modelView, flags);
}

void QuadCommand::initWithOwnedCopy(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend,
                                    TexturedQuad* quads, int quadCount, const Mat4& modelView, uint32_t flags) {
    const Triangles triangles = Triangles::ofQuads(quads, quadCount);
    TrianglesCommand::initWithOwnedCopy(order, texture, state, blend, triangles, modelView, flags);
}

}  // namespace engine
