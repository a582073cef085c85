#pragma once

#include "base/Ref.h"
#include "renderer/buffers/GLBuffer.h"

namespace engine {

/// Vertices in GL memory. The usage is GL's hint, such as GL_STATIC_DRAW.
class VertexBuffer : public Ref {
public:
    /// Null without vertices or without a size.
    static VertexBuffer* create(int sizePerVertex, int vertexNumber, unsigned usage);

    /// Writes vertices from the given first one on; what doesn't fit is left out. False when there is nothing to write.
    bool updateVertices(const void* vertices, int count, int begin);
    /// Allocates anew with another usage. The content is lost.
    void recreateWithUsage(unsigned usage) { _buffer.allocate(usage); }

    unsigned getVBO() const { return _buffer.name(); }
    int getSizePerVertex() const { return _buffer.itemSize(); }
    int getVertexNumber() const { return _buffer.itemCount(); }
    size_t getSize() const { return _buffer.size(); }

private:
    VertexBuffer(int sizePerVertex, int vertexNumber, unsigned usage) : _buffer(sizePerVertex, vertexNumber, usage) {}

    GLBuffer _buffer;
};

}  // namespace engine
