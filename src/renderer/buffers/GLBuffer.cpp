#include "renderer/buffers/GLBuffer.h"

#include "base/log.h"
#include "base/mainThread.h"
#include "renderer/gl.h"

namespace engine {

GLBuffer::GLBuffer(int itemSize, int itemCount, unsigned usage) : _itemSize(itemSize), _itemCount(itemCount) {
    requireMainThread();
    glGenBuffers(1, &_name);
    allocate(usage);
}

GLBuffer::~GLBuffer() {
    glDeleteBuffers(1, &_name);
}

void GLBuffer::allocate(unsigned usage) {
    glBindBuffer(GL_ARRAY_BUFFER, _name);
    glBufferData(GL_ARRAY_BUFFER, size(), nullptr, usage);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

bool GLBuffer::update(const void* items, int count, int begin, const char* itemsWord, const char* numberWord) {
    if (!items || count <= 0) return false;

    if (begin < 0) {
        logDebugError("Update %s with begin = %d, will set begin to 0", itemsWord, begin);
        begin = 0;
    }
    if (count > _itemCount - begin) {
        logDebugError("updated %s exceed the max size of vertex buffer, will set count to %s-begin", itemsWord,
                      numberWord);
        count = _itemCount - begin;
    }
    if (count <= 0) return true;

    glBindBuffer(GL_ARRAY_BUFFER, _name);
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(begin) * _itemSize, GLsizeiptr(count) * _itemSize, items);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    return true;
}

}  // namespace engine
