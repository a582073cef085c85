#pragma once

#include <memory>
#include <vector>

#include "base/RefPtr.h"
#include "renderer/buffers/VertexBuffer.h"

namespace engine {

/// Hands out ranges of a few large vertex buffers to short-lived drawings. What is handed out is good for one frame:
/// the next one writes over it.
class VertexBufferAllocator {
public:
    static std::unique_ptr<VertexBufferAllocator> create(int vertexSize, int verticesPerBuffer);

    /// False when the range is larger than a buffer.
    bool allocate(int vertexCount, VertexBuffer** buffer, int* firstVertex);
    /// Takes a negative number when users leave. The last one to leave frees the buffers.
    void addUsers(int amount);

private:
    VertexBufferAllocator(int vertexSize, int verticesPerBuffer)
        : _vertexSize(vertexSize), _verticesPerBuffer(verticesPerBuffer) {}

    int _vertexSize;
    int _verticesPerBuffer;
    std::vector<RefPtr<VertexBuffer>> _buffers;
    unsigned _frame = 0;  // of the last range
    size_t _current = 0;
    int _used = 0;  // vertices of the current buffer
    int _users = 0;
};

}  // namespace engine
