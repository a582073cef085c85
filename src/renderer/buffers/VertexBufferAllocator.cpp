#include "renderer/buffers/VertexBufferAllocator.h"

#include "renderer/SceneView.h"
#include "renderer/gl.h"

namespace engine {

std::unique_ptr<VertexBufferAllocator> VertexBufferAllocator::create(int vertexSize, int verticesPerBuffer) {
    return std::unique_ptr<VertexBufferAllocator>(new VertexBufferAllocator(vertexSize, verticesPerBuffer));
}

bool VertexBufferAllocator::allocate(int vertexCount, VertexBuffer** buffer, int* firstVertex) {
    if (vertexCount < 0 || vertexCount > _verticesPerBuffer) return false;

    if (_frame != sceneView.frame()) {
        _frame = sceneView.frame();
        _current = 0;
        _used = 0;
    }
    if (vertexCount > _verticesPerBuffer - _used) {
        ++_current;
        _used = 0;
    }
    if (_current == _buffers.size()) {
        _buffers.push_back(VertexBuffer::create(_vertexSize, _verticesPerBuffer, GL_DYNAMIC_DRAW));
    }
    *buffer = _buffers[_current];
    *firstVertex = _used;
    _used += vertexCount;
    return true;
}

void VertexBufferAllocator::addUsers(int amount) {
    _users += amount;
    if (_users != 0) return;
    _buffers.clear();
    _current = 0;
    _used = 0;
}

}  // namespace engine
