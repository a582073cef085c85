#include "effect/drawing/QuadsCommand.h"

#include "renderer/gl.h"

namespace engine {

using Shaders = EffectShaderCache;
using QuadVertex = QuadsCommand::Vertex;

static constexpr EffectProgram::Attribute quadLayout[] = {
    {Shaders::QUAD_POSTEX, 4, offsetof(QuadVertex, corner)},
    {Shaders::QUAD_OFFSET, 3, offsetof(QuadVertex, place)},
    {Shaders::QUAD_COLOR, 4, offsetof(QuadVertex, color), true},
    {Shaders::QUAD_UV_ANI, 2, offsetof(QuadVertex, uvAnimation)},
    {Shaders::QUAD_ALPHA_CULLING, 1, offsetof(QuadVertex, alphaCulling)},
    {Shaders::QUAD_ROTATION, 1, offsetof(QuadVertex, rotation)},
};

static uint32_t featuresOf(const CEffectUnitPool& pool) {
    uint32_t features = 0;
    if (!pool.color.empty()) features |= Shaders::CHANGE_COLOR;
    if (!pool.alphaCull.empty()) features |= Shaders::ALPHA_CULLING;
    if (!pool.texGrid.empty()) {
        features |= Shaders::GRID_ANI;
    } else if (!pool.uvOffset.empty()) {
        features |= Shaders::UV_OFFSET;
    }
    return features;
}

/// One array serves all commands, since each is drawn as soon as it is filled. Its texture coordinates never change.
static std::span<QuadsCommand::Quad> sharedQuads(size_t count) {
    static std::vector<QuadsCommand::Quad> quads;
    if (quads.size() < count) {
        QuadsCommand::Quad blank;
        blank[0].texCoord = {1, 0};
        blank[2].texCoord = {0, 1};
        blank[3].texCoord = {1, 1};
        quads.resize(count, blank);
    }
    return quads;
}

/// Gives all four vertices of each quad a value of its unit, if the pool has the array.
template <typename Value, typename Set>
static void spread(std::span<QuadsCommand::Quad> quads, EffectUnits units, const std::vector<Value>& values, Set set) {
    if (values.empty()) return;
    for (size_t i = 0; i < units.size(); ++i) {
        const Value value = values[units[i]];
        for (QuadVertex& vertex : quads[i]) set(vertex, value);
    }
}

QuadsCommand::QuadsCommand(const CEmitter& emitter, uint32_t features)
    : _pool(emitter.getPool()),
      _resource(emitter.getResource()),
      _program(Shaders::Family::QUADS, features | featuresOf(_pool)) {}

std::span<const QuadsCommand::Quad> QuadsCommand::updateVertices(const Mat4& view) const {
    const EffectUnits units = _pool.active;
    const std::span<Quad> quads = sharedQuads(_pool.capacity).first(units.size());
    placeCorners(quads, view);
    spread(quads, units, _pool.color, [](QuadVertex& vertex, Color4B color) { vertex.color = color; });
    spread(quads, units, _pool.uvOffset, [](QuadVertex& vertex, Vec2 offset) { vertex.uvAnimation = offset; });
    spread(quads, units, _pool.texGrid, [](QuadVertex& vertex, auto grid) { vertex.uvAnimation.x = grid.frame; });
    spread(quads, units, _pool.alphaCull, [](QuadVertex& vertex, float threshold) { vertex.alphaCulling = threshold; });
    return quads;
}

void QuadsCommand::build() {
    const int capacity = static_cast<int>(_pool.capacity);
    std::vector<uint16_t> indices;
    indices.reserve(6 * capacity);
    for (int quad = 0; quad < capacity; ++quad) {
        for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(4 * quad + corner);
    }
    _indices = IndexBuffer::create(IndexBuffer::BITS_16, 6 * capacity, GL_STATIC_DRAW);
    _indices->updateIndices(indices.data(), 6 * capacity, 0);
    _vertices = VertexBuffer::create(sizeof(QuadVertex), 4 * capacity, GL_DYNAMIC_DRAW);
}

void QuadsCommand::draw(const Mat4& view, const Mat4& viewProjection) {
    if (_pool.active.empty() || !_program) return;
    if (!_vertices) build();
    const std::span<const Quad> quads = updateVertices(view);
    const int count = static_cast<int>(quads.size());
    _vertices->updateVertices(quads.data(), 4 * count, 0);

    _program.begin(_resource, view, viewProjection);
    EffectProgram::useVertices(_vertices->getVBO(), sizeof(QuadVertex), quadLayout);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices->getVBO());
    glDrawElements(GL_TRIANGLES, 6 * count, GL_UNSIGNED_SHORT, nullptr);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    EffectProgram::end(6 * count);
}

}  // namespace engine
