#include "model/looks/MeshDraw.h"

#include "model/looks/Sprite3DMaterial.h"
#include "model/looks/meshTextures.h"
#include "renderer/buffers/VertexBuffer.h"
#include "renderer/gl.h"

namespace engine {

static const MeshDraw* current = nullptr;

MeshDraw::MeshDraw() = default;
MeshDraw::~MeshDraw() = default;

const MeshDraw* MeshDraw::getCurrent() {
    return current;
}

void MeshDraw::selectProgram() const {
    if (pass == PASS_CUSTOM) return material->select(look->customEffect);
    material->select(shader, look->shaderCode);
    const GLProgramState* values = look->shaderCode ? look->shaderCode->getUniformShaderState() : nullptr;
    if (values && material->getGLProgramState()) values->copyUniformValuesTo(material->getGLProgramState());
}

void MeshDraw::applyStates() const {
    RenderState::StateBlock& block = *material->getPass().getStateBlock();
    block.setBlend(states.blend != BlendFunc::DISABLE, true);
    block.setBlendFunc(states.blend, true);
    block.setDepthTest(states.depthTest, true);
    block.setDepthWrite(states.depthWrite, true);
    block.setCullFace(states.culledSide != 0, true);
    block.setCullFaceSide(states.culledSide ? states.culledSide : GL_BACK, true);
}

void MeshDraw::onBeginBatch() {
    current = this;
    selectProgram();
    applyStates();
    material->selectPiece(piece);
    material->getPass().setTexture(texture);
    beginSampling(0, *texture, look->sampling);
    if (look->drawLine) glPolygonMode(GL_FRONT_AND_BACK, GL_LINE);
    if (pass == PASS_PLANAR_SHADOW) {
        // It lies in the very plane of the ground.
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(-1, -16);
    }
}

void MeshDraw::onEndBatch() {
    if (pass == PASS_PLANAR_SHADOW) glDisable(GL_POLYGON_OFFSET_FILL);
    if (look->drawLine) glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    endSampling();
    // Scripts can hold the program state, and draw with it when this draw's palette is gone.
    material->getPass().setUniformMatrixPalette(1, &Vec4::ZERO);
    current = nullptr;
}

}  // namespace engine
