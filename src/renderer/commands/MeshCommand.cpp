#include "renderer/commands/MeshCommand.h"

#include <xxhash.h>

#include "base/Configuration.h"
#include "math/BlendFunc.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/materials/Material.h"
#include "renderer/programs/GLProgramState.h"

namespace engine {

MeshCommand::~MeshCommand() {
    releaseVAO();
}

void MeshCommand::init(float order, Material* material, unsigned vertexBuffer, unsigned indexBuffer, unsigned primitive,
                       unsigned indexFormat, ssize_t indexCount, const Mat4& modelView, uint32_t flags) {
    setGeometry(order, vertexBuffer, indexBuffer, primitive, indexFormat, indexCount, modelView, flags);
    _material = material;
    _programState = nullptr;
    _perVertexMatrix = false;
}

void MeshCommand::init(float order, unsigned texture, GLProgramState* state, RenderState::StateBlock* stateBlock,
                       unsigned vertexBuffer, unsigned indexBuffer, unsigned primitive, unsigned indexFormat,
                       ssize_t indexCount, const Mat4& modelView, uint32_t flags) {
    setGeometry(order, vertexBuffer, indexBuffer, primitive, indexFormat, indexCount, modelView, flags);
    _material = nullptr;
    _textureID = texture;
    setGLProgramState(state, stateBlock);
}

void MeshCommand::setGeometry(float order, unsigned vertexBuffer, unsigned indexBuffer, unsigned primitive,
                              unsigned indexFormat, ssize_t indexCount, const Mat4& modelView, uint32_t flags) {
    RenderCommand::init(order, modelView, flags | FLAG_3D);
    if (vertexBuffer != _vertexBuffer || indexBuffer != _indexBuffer) releaseVAO();
    _vertexBuffer = vertexBuffer;
    _indexBuffer = indexBuffer;
    _primitive = primitive;
    _indexFormat = indexFormat;
    _indexCount = indexCount;
    _modelView = modelView;
}

void MeshCommand::setGLProgramState(GLProgramState* state, RenderState::StateBlock* stateBlock) {
    if (stateBlock) _stateBlock = stateBlock;
    if (!state || state == _programState) return;
    _programState = state;
    _colorLocation = state->getGLProgram()->getUniformLocation("u_color");
    _paletteLocation = state->getGLProgram()->getUniformLocation("u_matrixPalette");
    releaseVAO();
}

void MeshCommand::genMaterialID(unsigned texture, const GLProgramState* state, unsigned vertexBuffer,
                                unsigned indexBuffer, const BlendFunc& blend) {
    const uint32_t stateID = state ? static_cast<uint32_t>(state->getObjectId()) : 0;
    const uint32_t parts[] = {texture, stateID, vertexBuffer, indexBuffer, blend.src, blend.dst};
    _materialID = XXH32(parts, sizeof parts, 0);
}

void MeshCommand::setInstanceData(unsigned matrixBuffer, bool perVertexMatrix, bool useBoneOffset) {
    if (matrixBuffer != _instanceMatrixBuffer || perVertexMatrix != _perVertexMatrix ||
        useBoneOffset != _useBoneOffset) {
        releaseVAO();
    }
    _instanceMatrixBuffer = matrixBuffer;
    _perVertexMatrix = perVertexMatrix;
    _useBoneOffset = useBoneOffset;
}

void MeshCommand::setBoneOffsetBuffer(unsigned buffer) {
    if (buffer != _boneOffsetBuffer) releaseVAO();
    _boneOffsetBuffer = buffer;
}

// --- Drawing ---

void MeshCommand::execute() {
    preBatchDraw();
    batchDraw();
    postBatchDraw(true);
}

Pass* MeshCommand::singlePass() const {
    const Technique* technique = _material->getTechnique();
    return technique && technique->getPassCount() == 1 ? technique->getPassByIndex(0) : nullptr;
}

void MeshCommand::preBatchDraw() {
    if (!_material) return bindBuffers();
    if (const Pass* pass = singlePass()) pass->bindVertexAttributes();
}

void MeshCommand::batchDraw() {
    if (!_material) {
        drawWithProgramState();
    } else if (Pass* single = singlePass()) {
        drawPass(*single, false);
    } else if (const Technique* technique = _material->getTechnique()) {
        for (Pass* pass : technique->getPasses()) {
            drawPass(*pass, true);
            pass->unbind(true);
        }
    }
    checkGLError();
}

void MeshCommand::postBatchDraw(bool restore) {
    if (_material) {
        if (const Pass* pass = singlePass()) pass->unbind(restore);
        return;
    }
    GLStateCache::bindVAO(0);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    if (restore) RenderState::StateBlock::restore();
}

void MeshCommand::drawPass(Pass& pass, bool withVertexAttributes) {
    if (!pass.getGLProgramState()) return;
    pass.setUniformColor(_displayColor);
    if (_matrixPalette && _matrixPaletteSize) pass.setUniformMatrixPalette(_matrixPaletteSize, _matrixPalette);
    pass.bind(_modelView, withVertexAttributes);
    drawElements();
}

void MeshCommand::drawWithProgramState() {
    if (_colorLocation >= 0) _programState->setUniformVec4(_colorLocation, _displayColor);
    if (_paletteLocation >= 0 && _matrixPalette && _matrixPaletteSize) {
        _programState->setUniformVec4v(_paletteLocation, _matrixPaletteSize, _matrixPalette);
    }
    _programState->applyGLProgram(_modelView);
    _programState->applyUniforms();
    GLStateCache::bindTexture2D(_textureID);
    if (_stateBlock) _stateBlock->bind();
    drawElements();
}

void MeshCommand::drawElements() {
    // Skinned copies show nothing until there is instanced drawing.
    const bool skinnedCopies = !_material && _perVertexMatrix && _useBoneOffset;
    if (!skinnedCopies) glDrawElements(_primitive, static_cast<int>(_indexCount), _indexFormat, nullptr);
    Renderer::getCurrent()->countDraw(_indexCount);
}

// --- Buffers, without a material ---

/// Points the attributes into the buffers and returns them as a mask of GL indices.
uint32_t MeshCommand::pointAttributes() const {
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    _programState->applyAttributes(false);
    uint32_t mask = _programState->getVertexAttribsFlags();
    if (!_perVertexMatrix) return mask;

    const int matrix = _programState->getAttribLocation(GLProgram::slotNames[GLProgram::SLOT_INSTANCE_MATRIX]);
    if (matrix < 0) return mask;
    glBindBuffer(GL_ARRAY_BUFFER, _instanceMatrixBuffer);
    for (int column = 0; column < 4; ++column) {
        const void* offset = reinterpret_cast<const void*>(column * sizeof(Vec4));
        glVertexAttribPointer(matrix + column, 4, GL_FLOAT, GL_FALSE, sizeof(Mat4), offset);
        mask |= 1u << (matrix + column);
    }

    const int boneOffset = _programState->getAttribLocation(GLProgram::slotNames[GLProgram::SLOT_BONE_OFFSET]);
    if (!_useBoneOffset || boneOffset < 0) return mask;
    glBindBuffer(GL_ARRAY_BUFFER, _boneOffsetBuffer);
    glVertexAttribPointer(boneOffset, 1, GL_FLOAT, GL_FALSE, sizeof(float), nullptr);
    return mask | 1u << boneOffset;
}

void MeshCommand::bindBuffers() {
    if (!Configuration::getInstance()->supportsShareableVAO()) {
        return GLStateCache::enableVertexAttribs(pointAttributes());
    }
    if (_vertexArray) return GLStateCache::bindVAO(_vertexArray);
    glGenVertexArrays(1, &_vertexArray);
    GLStateCache::bindVAO(_vertexArray);
    const uint32_t mask = pointAttributes();
    for (unsigned index = 0; mask >> index; ++index) {
        if (mask >> index & 1) glEnableVertexAttribArray(index);
    }
}

void MeshCommand::releaseVAO() {
    if (_vertexArray) GLStateCache::deleteVAO(_vertexArray);
    _vertexArray = 0;
}

}  // namespace engine
