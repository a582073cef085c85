#include "renderer/buffers/IndexBuffer.h"

#include <cstdint>

#include "base/autoreleased.h"

namespace engine {

IndexBuffer* IndexBuffer::create(Type type, int indexNumber, unsigned usage) {
    if (indexNumber < 1) return nullptr;
    return autoreleased(new IndexBuffer(type, indexNumber, usage));
}

IndexBuffer::IndexBuffer(Type type, int indexNumber, unsigned usage)
    : _type(type), _buffer(type == BITS_16 ? sizeof(uint16_t) : sizeof(uint32_t), indexNumber, usage) {}

bool IndexBuffer::updateIndices(const void* indices, int count, int begin) {
    return _buffer.update(indices, count, begin, "indices", "_indexNumber");
}

}  // namespace engine
