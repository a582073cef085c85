#pragma once

#include <optional>
#include <vector>

#include "model/looks/MeshShader.h"
#include "model/looks/ShaderCodeContainer.h"
#include "renderer/materials/Material.h"

namespace engine {

class MeshGeometry;
class VertexAttribBinding;

/// The material of one mesh for one of its passes. It takes another program when the mesh's look asks for one.
class Sprite3DMaterial : public Material {
public:
    /// The geometry must outlive it.
    explicit Sprite3DMaterial(const MeshGeometry& geometry);
    ~Sprite3DMaterial() override;

    /// The engine's own shader. Its program state stays the same object, with the values that scripts gave it. Code
    /// that doesn't compile in this variant is left out.
    void select(const MeshShader& shader, ShaderCodeContainer* code);
    /// A script's program in its place.
    void select(GLProgramState* state);
    /// The vertices that the next draw takes.
    void selectPiece(size_t piece);

    Pass& getPass() const { return *getTechnique()->getPassByIndex(0); }
    /// Null before the first selection.
    GLProgramState* getGLProgramState() const { return getPass().getGLProgramState(); }
    const ShaderCodeContainer* getCode() const { return _code; }

private:
    void take(GLProgramState* state);

    const MeshGeometry& _geometry;
    std::optional<MeshShader> _shader;
    RefPtr<ShaderCodeContainer> _code;
    std::vector<RefPtr<VertexAttribBinding>> _bindings;  // One for each piece.
};

}  // namespace engine
