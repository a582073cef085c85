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
    onBeginBatch();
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
    onEndBatch();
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
    if (!pass.getEffectiveProgramState()) return;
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
    bindTextureAndState();
    drawElements();
}

void MeshCommand::bindTextureAndState() const {
    GLStateCache::bindTexture2D(_textureID);
    if (_stateBlock) _stateBlock->bind();
}

void MeshCommand::drawElements() {
    if (_instanceBuffer) return drawInstances();
    glDrawElements(_primitive, static_cast<int>(_indexCount), _indexFormat, nullptr);
    Renderer::getCurrent()->countDraw(_indexCount);
}

void MeshCommand::drawInstances() const {
    struct Stream {
        unsigned slot;
        int size;
        size_t offset;
    };
    constexpr unsigned matrix = GLProgram::SLOT_INSTANCE_MATRIX;
    static constexpr Stream streams[] = {
        {matrix, 4, 0},
        {matrix + 1, 4, sizeof(Vec4)},
        {matrix + 2, 4, 2 * sizeof(Vec4)},
        {matrix + 3, 4, 3 * sizeof(Vec4)},
        {GLProgram::SLOT_TEX_COORD3, 4, offsetof(MeshInstance, color)},
        {GLProgram::SLOT_BONE_OFFSET, 1, offsetof(MeshInstance, boneOffset)},
    };
    // The state cache never has these arrays on, and they are off again before it is asked next.
    glBindBuffer(GL_ARRAY_BUFFER, _instanceBuffer);
    for (const Stream& stream : streams) {
        glEnableVertexAttribArray(stream.slot);
        glVertexAttribPointer(stream.slot, stream.size, GL_FLOAT, GL_FALSE, sizeof(MeshInstance),
                              reinterpret_cast<const void*>(stream.offset));
        glVertexAttribDivisor(stream.slot, 1);
    }
    glDrawElementsInstanced(_primitive, static_cast<int>(_indexCount), _indexFormat, nullptr, _instanceCount);
    for (const Stream& stream : streams) {
        glVertexAttribDivisor(stream.slot, 0);
        glDisableVertexAttribArray(stream.slot);
    }
    Renderer::getCurrent()->countDraw(_indexCount * _instanceCount);
}

// --- Buffers, without a material ---

/// Points the attributes into the buffers and returns them as a mask of GL indices.
uint32_t MeshCommand::pointAttributes() const {
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer);
    _programState->applyAttributes(false);
    return _programState->getVertexAttribsFlags();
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
