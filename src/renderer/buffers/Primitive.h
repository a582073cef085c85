#pragma once

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/buffers/IndexBuffer.h"
#include "renderer/buffers/VertexData.h"

namespace engine {

/// Draws a part of some vertices, or of indices into them, in one go. The type is GL's, such as GL_TRIANGLES.
class Primitive : public Ref {
public:
    /// Null without vertices. The indices may be null.
    static Primitive* create(VertexData* vertices, IndexBuffer* indices, unsigned type);

    VertexData* getVertexData() const { return _vertices; }
    IndexBuffer* getIndexData() const { return _indices; }

    // In indices, or in vertices when there are none. At first the count is 0, and nothing is drawn.
    int getStart() const { return _start; }
    void setStart(int start) { _start = start; }
    int getCount() const { return _count; }
    void setCount(int count) { _count = count; }

    void draw() const;

private:
    Primitive(VertexData* vertices, IndexBuffer* indices, unsigned type)
        : _vertices(vertices), _indices(indices), _type(type) {}

    RefPtr<VertexData> _vertices;
    RefPtr<IndexBuffer> _indices;
    unsigned _type;
    int _start = 0;
    int _count = 0;
};

}  // namespace engine
