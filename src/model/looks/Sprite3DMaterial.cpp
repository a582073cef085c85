#include "model/looks/Sprite3DMaterial.h"

#include "model/MeshGeometry.h"
#include "model/looks/meshUniforms.h"
#include "renderer/materials/VertexAttribBinding.h"

namespace engine {

Sprite3DMaterial::Sprite3DMaterial(const MeshGeometry& geometry) : _geometry(geometry) {
    initWithGLProgramState(nullptr);
}

Sprite3DMaterial::~Sprite3DMaterial() = default;

void Sprite3DMaterial::select(const MeshShader& shader, ShaderCodeContainer* code) {
    if (_shader == shader && _code == code) return;
    _shader = shader;
    _code = code;
    GLProgram* program = shader.getProgram(code);
    if (!program && code) program = shader.getProgram(nullptr);
    GLProgramState* state = getGLProgramState();
    if (!program || (state && state->getGLProgram() == program)) return;

    if (state) {
        const RefPtr<GLProgramState> former = state->clone();
        state->setGLProgram(program);
        former->copyUniformValuesTo(state);
    } else {
        state = GLProgramState::create(program);
    }
    connectMeshUniforms(*state);
    take(state);
}

void Sprite3DMaterial::select(GLProgramState* state) {
    if (state != getGLProgramState()) take(state);
}

void Sprite3DMaterial::take(GLProgramState* state) {
    getPass().setGLProgramState(state);
    _bindings.clear();
    for (const MeshGeometry::Piece& piece : _geometry.getPieces()) {
        _bindings.emplace_back(VertexAttribBinding::create(piece.buffers, state));
    }
}

void Sprite3DMaterial::selectPiece(size_t piece) {
    if (piece < _bindings.size()) getPass().setVertexAttribBinding(_bindings[piece]);
}

}  // namespace engine
