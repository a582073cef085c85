#pragma once

#include <string>

#include "renderer/textures/Texture2D.h"

namespace engine {

/// Six pictures as the faces of a cube, for skies and reflections. It goes to a program's cube sampler as any texture
/// goes to a sampler. As a flat texture it is empty.
class TextureCube : public Texture2D {
public:
    /// From files of squares of one size, in the default pixel format. Null, with a log line, when they make no cube.
    static TextureCube* create(const std::string& positiveX, const std::string& negativeX, const std::string& positiveY,
                               const std::string& negativeY, const std::string& positiveZ,
                               const std::string& negativeZ);
    ~TextureCube() override;

    /// The GL name, for GL_TEXTURE_CUBE_MAP.
    unsigned getCubeName() const { return _cubeName; }

private:
    explicit TextureCube(unsigned cubeName) : _cubeName(cubeName) {}

    unsigned _cubeName;
};

}  // namespace engine
