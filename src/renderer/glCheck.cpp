#include "renderer/glCheck.h"

#include "base/log.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"

namespace engine {

void checkGLError(std::source_location place) {
    if (!isGLErrorCheckEnabled()) return;
    const unsigned error = glGetError();
    if (error == GL_NO_ERROR) return;
    GetGLErrorAndFormatPrint("OpenGL error 0x%04X in %s %s %d\n", error, place.file_name(), place.function_name(),
                             static_cast<int>(place.line()));
}

#ifndef NDEBUG
void checkGLState() {
    GLStateCache::matchesGL();
}
#endif

unsigned getGLInteger(unsigned name) {
    int value = 0;
    glGetIntegerv(name, &value);
    return static_cast<unsigned>(value);
}

bool sameInGL(const char* what, unsigned believed, unsigned actual) {
    if (believed == actual) return true;
    logError("GL state: %s is 0x%X, not 0x%X", what, actual, believed);
    return false;
}

}  // namespace engine
