#include "map/tmx/TileMesh.h"

#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

static constexpr int verticesPerQuad = 4, indicesPerQuad = 6;

void TileMesh::setQuads(const std::vector<TexturedQuad>& quads) {
    const int count = static_cast<int>(quads.size()) * verticesPerQuad;
    _vertices = quads.empty() ? nullptr : VertexBuffer::create(sizeof(TexturedVertex), count, GL_STATIC_DRAW);
    if (!_vertices) return;
    _vertices->updateVertices(quads.data(), count, 0);
    _colors = VertexBuffer::create(sizeof(Color4B), count, GL_DYNAMIC_DRAW);
    _streams = VertexData::create();
    _streams->setStream(_vertices, {false, offsetof(TexturedVertex, position), GLProgram::SLOT_POSITION, GL_FLOAT, 3});
    _streams->setStream(_colors, {true, 0, GLProgram::SLOT_COLOR, GL_UNSIGNED_BYTE, 4});
    _streams->setStream(_vertices,
                        {false, offsetof(TexturedVertex, texCoords), GLProgram::SLOT_TEX_COORD, GL_FLOAT, 2});
}

void TileMesh::replaceQuad(int number, const TexturedQuad& quad) {
    _vertices->updateVertices(&quad, verticesPerQuad, number * verticesPerQuad);
}

void TileMesh::setColor(const Color4B& color) {
    if (!_vertices) return;
    const std::vector<Color4B> colors(_vertices->getVertexNumber(), color);
    _colors->updateVertices(colors.data(), _vertices->getVertexNumber(), 0);
}

template <typename Index>
static IndexBuffer* uploadIndices(const TileMesh::Choice& choice, IndexBuffer::Type type) {
    std::vector<Index> indices;
    for (const auto& [z, quads] : choice) {
        for (const uint32_t quad : quads) {
            for (const int corner : {0, 1, 2, 3, 2, 1}) indices.push_back(quad * verticesPerQuad + corner);
        }
    }
    const int count = static_cast<int>(indices.size());
    IndexBuffer* buffer = IndexBuffer::create(type, count, GL_STATIC_DRAW);
    buffer->updateIndices(indices.data(), count, 0);
    return buffer;
}

std::vector<TileMesh::DrawRange> TileMesh::makeRanges(const Choice& choice) const {
    if (choice.empty()) return {};
    IndexBuffer* indices = _vertices->getVertexNumber() <= 0x10000
                               ? uploadIndices<uint16_t>(choice, IndexBuffer::BITS_16)
                               : uploadIndices<uint32_t>(choice, IndexBuffer::BITS_32);
    std::vector<DrawRange> ranges;
    int start = 0;
    for (const auto& [z, quads] : choice) {
        Primitive* primitive = Primitive::create(_streams, indices, GL_TRIANGLES);
        primitive->setStart(start);
        primitive->setCount(static_cast<int>(quads.size()) * indicesPerQuad);
        start += primitive->getCount();
        ranges.push_back({z, primitive});
    }
    return ranges;
}

}  // namespace engine
