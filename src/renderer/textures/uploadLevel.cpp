#include "renderer/textures/uploadLevel.h"

#include "base/log.h"
#include "renderer/gl.h"

namespace engine {

bool uploadLevel(unsigned target, const MipmapInfo& level, int index, const PixelFormatInfo& info, int width,
                 int height) {
    if (info.compressed) {
        glCompressedTexImage2D(target, index, info.internalFormat, width, height, 0, level.length, level.address);
    } else {
        glTexImage2D(target, index, info.internalFormat, width, height, 0, info.format, info.type, level.address);
    }
    const unsigned error = glGetError();
    if (error == GL_NO_ERROR) return true;
    if (info.compressed) {
        GetGLErrorAndFormatPrint(
            "Engine: glError: 0x%04X : Texture2D Error uploading compressed texture level: %u, w:%d,h:%d", error, index,
            width, height);
    } else {
        GetGLErrorAndFormatPrint("Engine: glError: 0x%04X: Texture2D Error texImage mipmap level: %u, w:%d,h:%d", error,
                                 index, width, height);
    }
    return false;
}

}  // namespace engine
