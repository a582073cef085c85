#pragma once

#include "math/Color.h"
#include "math/Rect.h"
#include "math/Vec2.h"
#include "math/Vec3.h"

namespace engine {

class Mat4;

/// What sprites, labels and particles are drawn from.
struct TexturedVertex {
    Vec3 position;
    Color4B color;
    Vec2 texCoords;
};
static_assert(sizeof(TexturedVertex) == 24);

/// Drawn as the triangles (0, 1, 2) and (3, 2, 1) of its vertices.
struct TexturedQuad {
    TexturedVertex topLeft;
    TexturedVertex bottomLeft;
    TexturedVertex topRight;
    TexturedVertex bottomRight;

    /// Upright; y counts upwards in the place and downwards in the texture.
    void setRect(const Rect& place, const Rect& texture, const Color4B& color);
};

/// Copies vertices and moves their positions by the matrix. `to` may be `from`.
void transformVertices(TexturedVertex* to, const TexturedVertex* from, int count, const Mat4& matrix);

}  // namespace engine
