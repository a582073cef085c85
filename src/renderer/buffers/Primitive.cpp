#include "renderer/buffers/Primitive.h"

#include "base/autoreleased.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

namespace engine {

Primitive* Primitive::create(VertexData* vertices, IndexBuffer* indices, unsigned type) {
    if (!vertices) return nullptr;
    return autoreleased(new Primitive(vertices, indices, type));
}

void Primitive::draw() const {
    _vertices->bindStreams();
    if (_indices) {
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices->getVBO());
        glDrawElements(_type, _count, _indices->getType() == IndexBuffer::BITS_16 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(intptr_t{_start} * _indices->getSizePerIndex()));
    } else {
        glDrawArrays(_type, _start, _count);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    checkGLError();
}

}  // namespace engine
