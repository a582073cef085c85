#pragma once

#include <array>
#include <cstdint>

#include "renderer/buffers/TexturedVertex.h"

namespace engine {

/// As many vertices and indices as one draw takes.
constexpr int maxBatchVertices = 32768;
constexpr int maxBatchIndices = 49152;
constexpr int maxBatchQuads = maxBatchVertices / 4;

extern const std::array<uint16_t, maxBatchIndices> allQuadIndices;
/// The indices of maxBatchQuads quads that lie one behind the other. Who draws quads with these spares the renderer
/// the indices.
inline const uint16_t* quadIndices() {
    return allQuadIndices.data();
}

/// The vertices of a triangles command, which belong to the node that fills them. Three indices make a triangle.
struct Triangles {
    TexturedVertex* verts = nullptr;
    const uint16_t* indices = nullptr;
    int vertCount = 0;
    int indexCount = 0;
    /// The owner sets it whenever it rewrites the vertices, and clears it once the command has them.
    bool verticesChanged = true;

    static Triangles ofQuads(TexturedQuad* quads, int count) {
        return {.verts = &quads->topLeft, .indices = quadIndices(), .vertCount = count * 4, .indexCount = count * 6};
    }
    bool isQuads() const { return indices == quadIndices() && vertCount * 3 == indexCount * 2; }
};

}  // namespace engine
