#pragma once

#include <cstdint>

#include "model/looks/MeshPass.h"

namespace engine {

class DirectionalShadow;
class GLProgram;
class Mesh;
class ShaderCodeContainer;
struct LightSet;

/// One variant of the shader that all meshes are drawn with. Only the variants in use are ever compiled.
struct MeshShader {
    /// For the mesh as it looks now, in these lights and this shadow.
    static MeshShader of(const Mesh& mesh, MeshPass pass, bool instanced = false, const LightSet* lights = nullptr,
                         const DirectionalShadow* shadow = nullptr);

    /// Otherwise the model-view matrix must hold the one joint of a rigid mesh.
    static bool movesByJoints(const Mesh& mesh, MeshPass pass, bool instanced);

    /// From the program cache, or compiled now. Null when that fails. The code may be null.
    GLProgram* getProgram(const ShaderCodeContainer* code) const;

    bool operator==(const MeshShader&) const = default;

    uint32_t features = 0;
    uint32_t lightCounts = 0;
};

}  // namespace engine
