#include "drawing/ShapeBuffer.h"

#include <cstddef>

#include "base/Configuration.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

static void setVertexPointers() {
    using Vertex = ShapeBuffer::Vertex;
    constexpr GLsizei stride = sizeof(Vertex);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 2, GL_FLOAT, GL_FALSE, stride, nullptr);
    glVertexAttribPointer(GLProgram::SLOT_COLOR, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride,
                          reinterpret_cast<const void*>(offsetof(Vertex, color)));
    glVertexAttribPointer(GLProgram::SLOT_TEX_COORD, 2, GL_FLOAT, GL_FALSE, stride,
                          reinterpret_cast<const void*>(offsetof(Vertex, texCoords)));
}

ShapeBuffer::~ShapeBuffer() {
    if (_buffer) glDeleteBuffers(1, &_buffer);
    if (_vertexArray) GLStateCache::deleteVAO(_vertexArray);
}

std::unique_ptr<ShapeBuffer> ShapeBuffer::clone() const {
    auto copy = std::make_unique<ShapeBuffer>(_kind);
    copy->_vertices = _vertices;
    copy->_dirty = true;
    return copy;
}

void ShapeBuffer::setup() {
    glGenBuffers(1, &_buffer);
    if (!Configuration::getInstance()->supportsShareableVAO()) return;
    glGenVertexArrays(1, &_vertexArray);
    GLStateCache::bindVAO(_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    for (unsigned slot = 0; slot < 3; ++slot) glEnableVertexAttribArray(slot);
    setVertexPointers();
}

void ShapeBuffer::upload() {
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_vertices.size() * sizeof(Vertex)), _vertices.data(),
                 GL_STREAM_DRAW);
    _dirty = false;
}

void ShapeBuffer::draw() {
    if (!_buffer) setup();
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    if (_dirty) upload();
    if (_vertexArray) {
        GLStateCache::bindVAO(_vertexArray);
    } else {
        GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION_COLOR_TEX_COORD);
        setVertexPointers();
    }
    glDrawArrays(static_cast<unsigned>(_kind), 0, static_cast<GLsizei>(_vertices.size()));
    GLStateCache::bindVAO(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    Renderer::getCurrent()->countDraw(_vertices.size());
}

}  // namespace engine
