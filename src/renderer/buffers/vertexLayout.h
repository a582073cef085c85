#pragma once

#include <cstddef>

#include "renderer/buffers/TexturedVertex.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

/// Points position, colour and texture coordinates at the bound buffer of TexturedVertex.
inline void setTexturedVertexPointers() {
    constexpr GLsizei stride = sizeof(TexturedVertex);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 3, GL_FLOAT, GL_FALSE, stride, nullptr);
    glVertexAttribPointer(GLProgram::SLOT_COLOR, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride,
                          reinterpret_cast<const void*>(offsetof(TexturedVertex, color)));
    glVertexAttribPointer(GLProgram::SLOT_TEX_COORD, 2, GL_FLOAT, GL_FALSE, stride,
                          reinterpret_cast<const void*>(offsetof(TexturedVertex, texCoords)));
}

}  // namespace engine
