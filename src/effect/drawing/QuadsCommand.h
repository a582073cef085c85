#pragma once

#include <array>
#include <span>

#include "effect/drawing/EffectCommand.h"
#include "effect/drawing/EffectProgram.h"
#include "effect/emitters/CEmitter.h"
#include "renderer/buffers/IndexBuffer.h"
#include "renderer/buffers/VertexBuffer.h"

namespace engine {

/// Draws a textured quad for each live unit of an emitter, all in one draw. Kinds say where the corners are.
class QuadsCommand : public EffectCommand {
public:
    struct Vertex {
        /// From `place` along the camera's x and y, for quads that face it.
        Vec2 corner;
        Vec2 texCoord;
        Vec3 place;
        Color4B color;
        /// The cell of the grid in x, or how far the picture has slid.
        Vec2 uvAnimation;
        float alphaCulling = 0;
        float rotation = 0;
    };
    using Quad = std::array<Vertex, 4>;

    /// The quads of the live units. They last until any command of this kind is asked again.
    std::span<const Quad> updateVertices(const Mat4& view) const;

protected:
    /// The features are those of the kind; what all kinds have follows from the pool.
    QuadsCommand(const CEmitter& emitter, uint32_t features);
    /// A quad for each live unit, in their order.
    virtual void placeCorners(std::span<Quad> quads, const Mat4& view) const = 0;

    /// Right top, left top, left bottom, right bottom.
    static constexpr Vec2 corners[4] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    const CEffectUnitPool& _pool;

private:
    void draw(const Mat4& view, const Mat4& viewProjection) override;
    void build();

    const CEmitterRes& _resource;
    EffectProgram _program;
    // Made for the first draw.
    RefPtr<VertexBuffer> _vertices;
    RefPtr<IndexBuffer> _indices;
};

}  // namespace engine
