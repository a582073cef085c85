#include "renderer/targets/renderBuffer.h"

#include <algorithm>

#include "base/log.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

namespace engine {

unsigned makeRenderBuffer(unsigned format, unsigned width, unsigned height) {
    const unsigned largest = getGLInteger(GL_MAX_RENDERBUFFER_SIZE);
    if (std::max(width, height) > largest) {
        logError("maxRenderbufferSize:%u smaller then width,height:%u,%u", largest, width, height);
        return 0;
    }

    glGetError();  // An error that was pending says nothing about this buffer.
    const unsigned bound = getGLInteger(GL_RENDERBUFFER_BINDING);
    unsigned buffer = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorage(GL_RENDERBUFFER, format, static_cast<int>(width), static_cast<int>(height));
    const unsigned error = glGetError();
    glBindRenderbuffer(GL_RENDERBUFFER, bound);
    if (error == GL_NO_ERROR) return buffer;

    logError("ERROR:glRenderbufferStorage error:%u", error);
    glDeleteRenderbuffers(1, &buffer);
    return 0;
}

void deleteRenderBuffer(unsigned buffer) {
    if (buffer) glDeleteRenderbuffers(1, &buffer);
}

}  // namespace engine
