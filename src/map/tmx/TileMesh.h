#pragma once

#include <map>
#include <vector>

#include "base/RefPtr.h"
#include "renderer/buffers/Primitive.h"
#include "renderer/buffers/TexturedVertex.h"

namespace engine {

/// The quads of all tiles of a layer in GL memory, of which any choice can be drawn.
class TileMesh {
public:
    /// The numbers of some quads, by their vertex Z.
    using Choice = std::map<int, std::vector<uint32_t>>;
    struct DrawRange {
        int z;
        RefPtr<Primitive> primitive;
    };

    /// Their own colours don't count.
    void setQuads(const std::vector<TexturedQuad>& quads);
    void replaceQuad(int number, const TexturedQuad& quad);
    /// Of all quads.
    void setColor(const Color4B& color);
    /// Uploads the indices of these quads, and no others. Earlier ranges stay as they are.
    std::vector<DrawRange> makeRanges(const Choice& choice) const;

private:
    RefPtr<VertexBuffer> _vertices;
    RefPtr<VertexBuffer> _colors;
    RefPtr<VertexData> _streams;
};

}  // namespace engine
