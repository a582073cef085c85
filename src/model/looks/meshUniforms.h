#pragma once

namespace engine {

class GLProgramState;

/// From now on the state takes the uniforms of the meshes' shader from the MeshDraw that is being drawn.
void connectMeshUniforms(GLProgramState& state);

}  // namespace engine
