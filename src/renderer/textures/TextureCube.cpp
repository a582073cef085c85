#include "renderer/textures/TextureCube.h"

#include <algorithm>
#include <array>

#include "base/autoreleased.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/image/Image.h"
#include "renderer/textures/uploadLevel.h"

namespace engine {

// In GL's order.
using Files = std::array<std::string, 6>;
using Faces = std::array<Image, 6>;

static bool readFaces(const Files& files, Faces& faces) {
    for (size_t i = 0; i < faces.size(); ++i) {
        if (!faces[i].initWithImageFile(files[i])) {
            logError("Failed initWithImageFile name:%s", files[i].c_str());
            return false;
        }
        const int width = faces[i].getWidth(), height = faces[i].getHeight(), side = faces[0].getWidth();
        if (width != side || height != side) {
            logError("ERROR:The faces of a cube must be squares of one size: %s is %d x %d, not %d x %d",
                     files[i].c_str(), width, height, side, side);
            return false;
        }
    }
    return true;
}

/// GL draws a cube black unless all faces have one format. Pictures with and without alpha can go together.
static bool convertFaces(Faces& faces, PixelFormat wanted) {
    for (const PixelFormat format : {wanted, PixelFormat::RGBA8888}) {
        for (Image& face : faces) face.convertTo(format);
        const auto isLikeFirst = [&](const Image& face) {
            return face.getRenderFormat() == faces[0].getRenderFormat();
        };
        if (std::ranges::all_of(faces, isLikeFirst) && getPixelFormatInfo(faces[0].getRenderFormat())) return true;
    }
    logError("ERROR:The faces of a cube have no pixel format in common: %s", faces[0].getFilePath().c_str());
    return false;
}

/// The largest level alone.
static bool uploadFace(unsigned target, const Image& face) {
    const MipmapInfo level = face.getNumberOfMipmaps() > 0 ? face.getMipmaps().front() : MipmapInfo{face.getData(), 0};
    return uploadLevel(target, level, 0, *getPixelFormatInfo(face.getRenderFormat()), face.getWidth(),
                       face.getHeight());
}

static bool upload(unsigned cubeName, const Faces& faces) {
    checkGLError();
    glGetError();  // What others have left behind must not look like a failed upload.
    GLStateCache::bindTextureN(0, cubeName, GL_TEXTURE_CUBE_MAP);
    for (const unsigned filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glTexParameteri(GL_TEXTURE_CUBE_MAP, filter, GL_LINEAR);
    }
    for (const unsigned wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(GL_TEXTURE_CUBE_MAP, wrap, GL_CLAMP_TO_EDGE);
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    unsigned target = GL_TEXTURE_CUBE_MAP_POSITIVE_X;
    for (const Image& face : faces) {
        if (!uploadFace(target++, face)) return false;
    }
    return true;
}

TextureCube* TextureCube::create(const std::string& positiveX, const std::string& negativeX,
                                 const std::string& positiveY, const std::string& negativeY,
                                 const std::string& positiveZ, const std::string& negativeZ) {
    Faces faces;
    if (!readFaces({positiveX, negativeX, positiveY, negativeY, positiveZ, negativeZ}, faces)) return nullptr;
    if (!convertFaces(faces, getDefaultAlphaPixelFormat())) return nullptr;

    requireMainThread();
    unsigned cubeName = 0;
    glGenTextures(1, &cubeName);
    auto* cube = autoreleased(new TextureCube(cubeName));
    return upload(cubeName, faces) ? cube : nullptr;
}

TextureCube::~TextureCube() {
    GLStateCache::deleteTexture(_cubeName);
}

}  // namespace engine
