#include "renderer/buffers/VertexBuffer.h"

#include "base/autoreleased.h"

namespace engine {

VertexBuffer* VertexBuffer::create(int sizePerVertex, int vertexNumber, unsigned usage) {
    if (sizePerVertex <= 0 || vertexNumber <= 0) return nullptr;
    return autoreleased(new VertexBuffer(sizePerVertex, vertexNumber, usage));
}

bool VertexBuffer::updateVertices(const void* vertices, int count, int begin) {
    return _buffer.update(vertices, count, begin, "vertices", "_vertexNumber");
}

}  // namespace engine
