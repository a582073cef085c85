#pragma once

#include "renderer/commands/CustomCommand.h"
#include "renderer/textures/TextureCube.h"
#include "scene/Node.h"

namespace engine {

/// A sky around the camera, behind everything. Its first face lies along the world's +x, wherever the node stands.
class Skybox : public Node {
public:
    /// It shows nothing until it has a texture.
    static Skybox* create();
    /// Null when the files make no cube.
    static Skybox* create(const std::string& positiveX, const std::string& negativeX, const std::string& positiveY,
                          const std::string& negativeY, const std::string& positiveZ, const std::string& negativeZ);

    void setTexture(TextureCube* cube) { _cube = cube; }
    /// With it, what earlier cameras have drawn in 3D stays.
    void setDepthTest(bool depthTest) { _depthTest = depthTest; }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

private:
    Skybox() = default;

    RefPtr<TextureCube> _cube;
    bool _depthTest = false;
    CustomCommand _command;
};

}  // namespace engine
