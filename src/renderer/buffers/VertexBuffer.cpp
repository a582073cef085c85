#include "renderer/buffers/VertexBuffer.h"

namespace engine {

VertexBuffer* VertexBuffer::create(int sizePerVertex, int vertexNumber, unsigned usage) {
    if (sizePerVertex <= 0 || vertexNumber <= 0) return nullptr;
    auto* buffer = new VertexBuffer(sizePerVertex, vertexNumber, usage);
    buffer->autorelease();
    return buffer;
}

bool VertexBuffer::updateVertices(const void* vertices, int count, int begin) {
    return _buffer.update(vertices, count, begin, "vertices", "_vertexNumber");
}

}  // namespace engine
