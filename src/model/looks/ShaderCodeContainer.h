#pragma once

#include <string>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/programs/GLProgramState.h"

namespace engine {

/// A script's additions to the shaders of meshes.
class ShaderCodeContainer : public Ref {
public:
    /// It gives the code's uniforms their values; null for none.
    void setUniformShaderState(GLProgramState* state) { _uniformState = state; }
    GLProgramState* getUniformShaderState() const { return _uniformState; }

    std::string key;
    std::string vertVarCode;  // Stands before main.
    std::string vertCode;     // May change `vec4 position`.
    std::string fragVarCode;
    std::string fragCode;  // May change `vec4 color`.

private:
    RefPtr<GLProgramState> _uniformState;
};

// The cache of shader code. Meshes keep the code they have when it is replaced or cleared here.
void AddShaderCodeContainer(const std::string& key, ShaderCodeContainer* container);
/// Null for an unknown key.
ShaderCodeContainer* FindShaderCodeContainer(const std::string& key);
void ClearShaderCodeContainers();

}  // namespace engine
