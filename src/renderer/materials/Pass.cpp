#include "renderer/materials/Pass.h"

#include "base/autoreleased.h"
#include "math/Vec4.h"
#include "renderer/materials/Material.h"
#include "renderer/materials/Technique.h"
#include "renderer/materials/VertexAttribBinding.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

Pass::Pass() = default;
Pass::~Pass() = default;

Pass* Pass::create(Technique* technique) {
    return createWithGLProgramState(technique, nullptr);
}

Pass* Pass::createWithGLProgramState(Technique* technique, GLProgramState* programState) {
    auto* pass = autoreleased(new Pass);
    pass->setParent(technique);
    pass->setGLProgramState(programState);
    return pass;
}

Pass* Pass::clone() const {
    Pass* pass = create(nullptr);
    cloneInto(pass);
    if (_programState) pass->setGLProgramState(_programState->clone());
    pass->_binding = _binding;
    return pass;
}

void Pass::setGLProgramState(GLProgramState* programState) {
    _programState = programState;
    const GLProgram* program = programState ? programState->getGLProgram() : nullptr;
    _colorLocation = program ? program->getUniformLocation("u_color") : -1;
    _paletteLocation = program ? program->getUniformLocation("u_matrixPalette") : -1;
}

void Pass::setVertexAttribBinding(VertexAttribBinding* binding) {
    _binding = binding;
}

// --- Drawing ---

void Pass::setUniformColor(const Vec4& color) {
    if (_colorLocation < 0) return;
    const bool premultiplied = getTexture() && getTexture()->hasPremultipliedAlpha();
    const float factor = premultiplied ? color.w : 1;
    _programState->setUniformVec4(_colorLocation, {color.x * factor, color.y * factor, color.z * factor, color.w});
}

void Pass::setUniformMatrixPalette(int count, const Vec4* palette) {
    if (_paletteLocation >= 0) _programState->setUniformVec4v(_paletteLocation, count, palette);
}

void Pass::bindVertexAttributes() const {
    if (_binding) _binding->bind();
}

GLProgramState* Pass::getEffectiveProgramState() const {
    if (_programState) return _programState;
    const RenderState* technique = getParent();
    const auto* material = technique ? dynamic_cast<const Material*>(technique->getParent()) : nullptr;
    return material ? material->getTargetProgramState() : nullptr;
}

void Pass::bind(const Mat4& modelView, bool withVertexAttributes) {
    if (withVertexAttributes) bindVertexAttributes();
    if (GLProgramState* state = getEffectiveProgramState()) {
        state->applyGLProgram(modelView);
        state->applyUniforms();
    }
    RenderState::bind();
}

void Pass::unbind(bool restore) const {
    if (restore) StateBlock::restore();
    if (_binding) _binding->unbind();
}

}  // namespace engine
