#pragma once

#include "renderer/commands/TrianglesCommand.h"

namespace engine {

/// Quads that stay with their node and are moved on the way to the card.
class QuadCommand : public TrianglesCommand {
public:
    QuadCommand() { setWorldSpace(false); }

    /// More than a batch holds are drawn in several draws. Indices of one's own, six for each quad, aren't copied.
    void init(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend, TexturedQuad* quads,
              int quadCount, const Mat4& modelView, uint32_t flags = 0, const uint16_t* indices = quadIndices());
    void initWithOwnedCopy(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend,
                           TexturedQuad* quads, int quadCount, const Mat4& modelView, uint32_t flags = 0);
};

}  // namespace engine
