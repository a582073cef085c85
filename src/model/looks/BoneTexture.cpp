#include "model/looks/BoneTexture.h"

#include "renderer/GLStateCache.h"
#include "renderer/gl.h"

namespace engine {

BoneTexture::~BoneTexture() {
    if (_name) GLStateCache::deleteTexture(_name);
}

void BoneTexture::upload(std::vector<Vec4>& rows, size_t jointsPerCopy) {
    constexpr int jointsPerLine = 256, width = jointsPerLine * 3;
    const int lines = static_cast<int>((rows.size() + width - 1) / width);
    rows.resize(static_cast<size_t>(lines) * width);
    if (!_name) glGenTextures(1, &_name);
    GLStateCache::bindTexture2D(_name);
    if (static_cast<float>(lines) == _layout.z) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, lines, GL_RGBA, GL_FLOAT, rows.data());
    } else {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, width, lines, 0, GL_RGBA, GL_FLOAT, rows.data());
    }
    _layout = {static_cast<float>(jointsPerCopy), jointsPerLine, static_cast<float>(lines)};
}

}  // namespace engine
