#include "renderer/Texture2D.h"

#include "renderer/GLStateCache.h"
#include "renderer/gl.h"

namespace engine {

Texture2D::~Texture2D() {
    if (_name) GLStateCache::deleteTexture(_name);
}

bool Texture2D::initWithData(const void* data, size_t, PixelFormat format, int pixelsWide, int pixelsHigh,
                             const Size&) {
    const PixelFormatInfo* info = getPixelFormatInfo(format);
    if (!info || info->compressed) return false;

    if (_name) GLStateCache::deleteTexture(_name);
    glGenTextures(1, &_name);
    GLStateCache::bindTexture2D(_name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (unsigned filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    }
    for (unsigned wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, info->internalFormat, pixelsWide, pixelsHigh, 0, info->format, info->type, data);

    _pixelFormat = format;
    _pixelsWide = pixelsWide;
    _pixelsHigh = pixelsHigh;
    return true;
}

}  // namespace engine
