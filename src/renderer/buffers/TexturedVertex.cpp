#include "renderer/buffers/TexturedVertex.h"

#include <emmintrin.h>

#include "math/Mat4.h"

namespace engine {

void TexturedQuad::setRect(const Rect& place, const Rect& texture, const Color4B& color) {
    topLeft = {{place.getMinX(), place.getMaxY(), 0}, color, {texture.getMinX(), texture.getMinY()}};
    bottomLeft = {{place.getMinX(), place.getMinY(), 0}, color, {texture.getMinX(), texture.getMaxY()}};
    topRight = {{place.getMaxX(), place.getMaxY(), 0}, color, {texture.getMaxX(), texture.getMinY()}};
    bottomRight = {{place.getMaxX(), place.getMinY(), 0}, color, {texture.getMaxX(), texture.getMaxY()}};
}

void transformVertices(TexturedVertex* to, const TexturedVertex* from, int count, const Mat4& matrix) {
    const __m128 column0 = _mm_load_ps(matrix.m);
    const __m128 column1 = _mm_load_ps(matrix.m + 4);
    const __m128 column2 = _mm_load_ps(matrix.m + 8);
    const __m128 column3 = _mm_load_ps(matrix.m + 12);
    for (int i = 0; i < count; ++i) {
        const Vec3& p = from[i].position;
        __m128 moved = _mm_add_ps(_mm_mul_ps(column0, _mm_set1_ps(p.x)), _mm_mul_ps(column1, _mm_set1_ps(p.y)));
        moved = _mm_add_ps(_mm_add_ps(moved, _mm_mul_ps(column2, _mm_set1_ps(p.z))), column3);
        // The fourth lane falls on the colour, which is written after it.
        const Color4B color = from[i].color;
        const Vec2 texCoords = from[i].texCoords;
        _mm_storeu_ps(&to[i].position.x, moved);
        to[i].color = color;
        to[i].texCoords = texCoords;
    }
}

}  // namespace engine
